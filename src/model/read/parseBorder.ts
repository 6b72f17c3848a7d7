import { anyFields, definedFields } from "../definedFields";
import type { BorderSpec, ColorValue } from "../formatting";
import { colorOf, lineColorOf } from "./parseColorValue";
import { integerAttribute, onOffAttribute, textAttribute } from "./readProperties";
import { getAttribute, type XmlElement } from "./xml";

/** A border of a paragraph or in a style. Without a line style there is none. */
export function parseBorderSpec(border: XmlElement | undefined): BorderSpec | undefined {
  if (!border || !textAttribute(border, "val")) return undefined;
  return readBorder(border, lineColorOf(border), {
    shadow: onOffAttribute(border, "shadow"),
    frame: onOffAttribute(border, "frame"),
  });
}

/** A border of a table or cell. A tint or shade alone counts as a colour here. */
export const parseTableBorderSpec = (border: XmlElement): BorderSpec =>
  readBorder(border, anyFields(colorOf(border, "color")), flagsThatAreOn(border));

export const parsePageBorderSpec = (border: XmlElement | undefined): BorderSpec | undefined =>
  border && readBorder(border, lineColorOf(border), flagsThatAreOn(border));

const readBorder = (
  border: XmlElement,
  color: ColorValue | undefined,
  flags: Pick<BorderSpec, "shadow" | "frame">,
): BorderSpec =>
  definedFields({
    style: getAttribute(border, "w", "val") ?? "none",
    color,
    size: integerAttribute(border, "sz"),
    space: integerAttribute(border, "space"),
    ...flags,
  });

const flagsThatAreOn = (border: XmlElement) => ({
  shadow: onOffAttribute(border, "shadow") || undefined,
  frame: onOffAttribute(border, "frame") || undefined,
});
