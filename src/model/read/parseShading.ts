import { anyFields } from "../definedFields";
import type { ColorValue, ShadingProperties } from "../formatting";
import { checkedColor } from "./parseColorValue";
import { textAttribute } from "./readProperties";
import type { XmlElement } from "./xml";

/** The shading of a run, of a paragraph or in a style. */
export const parseShadingProperties = (shd: XmlElement | undefined) =>
  shd && readShading(shd, Boolean(plainColor(shd, "fill") || textAttribute(shd, "themeFill")));

/** The shading of a table or cell, where tint and shade belong to a theme colour only. */
export const parseShading = (shd: XmlElement | undefined) =>
  shd && readShading(shd, textAttribute(shd, "themeFill") !== undefined);

function readShading(shd: XmlElement, hasModifiers: boolean): ShadingProperties | undefined {
  const color = plainColor(shd, "color");
  return anyFields<ShadingProperties>({
    color: color ? { rgb: color } : undefined,
    fill: anyFields<ColorValue>({
      rgb: plainColor(shd, "fill"),
      themeColor: textAttribute(shd, "themeFill"),
      themeTint: hasModifiers ? textAttribute(shd, "themeFillTint") : undefined,
      themeShade: hasModifiers ? textAttribute(shd, "themeFillShade") : undefined,
    }),
    pattern: textAttribute(shd, "val"),
  });
}

/** An automatic colour is no colour here. */
function plainColor(shd: XmlElement, attribute: "color" | "fill"): string | undefined {
  const rgb = checkedColor(textAttribute(shd, attribute));
  return rgb === "auto" ? undefined : rgb;
}
