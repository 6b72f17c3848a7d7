/*
 * Writes the `w:pPr` of a paragraph and, for other writers too, its single parts such as borders,
 * tab stops and indents. A table-driven writer covers the properties, with the functions here
 * filling in those made of several values. The look of the paragraph mark, a section and the
 * change records follow as further children. A change record runs the same code again on the
 * earlier formatting. Parts with nothing to say return an empty string, and when all do, no
 * `w:pPr` is written.
 */
import type {
  BorderSpec,
  FrameProperties,
  NumberingReference,
  ParagraphBorders,
  ParagraphFormatting,
  ParagraphPropertyChange,
  TabStop,
  TextFormatting,
} from "../../model/formatting";
import type { Change } from "../../model/paragraph";
import { PARAGRAPH_PROPERTIES } from "../../model/read/parseFormatting";
import { propertyWriter } from "./propertyWriter";
import {
  serializeShading,
  serializeTextFormatting,
  themeColorAttributes,
} from "./serializeTextFormatting";
import {
  CHANGE_TAGS,
  serializePropertyChange,
  serializeTrackedChangeAttributes,
} from "./trackedChangeText";
import {
  element,
  elementOfAttributes,
  elementOfChildren,
  elementOfValue,
  extractPPrInner,
} from "./xmlText";

/** `section` is the `w:sectPr` of a paragraph that ends a section. */
export function serializeParagraphFormatting(
  { runProperties, ...formatting }: ParagraphFormatting = {},
  propertyChanges: readonly ParagraphPropertyChange[] = [],
  section = "",
  markChanges?: readonly Change[],
): string {
  // The format fixes this order: the properties, then those of the mark, then the section, with
  // the change record last.
  return elementOfChildren("w:pPr", [
    serializeProperties(formatting),
    serializeMarkProperties(runProperties, markChanges),
    section,
    ...propertyChanges.map(serializeParagraphPropertyChange),
  ]);
}

/**
 * The keys are element names without their prefix. Each function gets the whole formatting and
 * picks its fields, because one element may gather several: `spacing` and `ind` read a handful
 * each.
 */
const serializeProperties = propertyWriter(PARAGRAPH_PROPERTIES, {
  framePr: ({ frame }) => serializeFrameProperties(frame),
  numPr: ({ numPr }) => serializeNumbering(numPr),
  pBdr: ({ borders }) => serializeParagraphBorders(borders),
  shd: ({ shading }) => serializeShading(shading),
  tabs: ({ tabs }) => serializeTabStops(tabs),
  spacing: (formatting) => serializeSpacing(formatting),
  ind: serializeIndentation,
});

/** Of the paragraph's end. What happened to it stands before how it looks. */
function serializeMarkProperties(
  formatting: TextFormatting | undefined,
  changes: readonly Change[] = [],
): string {
  const properties = serializeTextFormatting(formatting);
  // Without changes the text formatting is already the complete `w:rPr`.
  if (changes.length === 0) return properties;
  // The format wants them in this order.
  const inOrder = Object.entries(CHANGE_TAGS).flatMap(([type, tag]) =>
    changes
      .filter((change) => change.type === type)
      .map(({ info }) => `<w:${tag} ${serializeTrackedChangeAttributes(info)}/>`),
  );
  // The changes and the look must share one `w:rPr`, so the outer tags are cut off and written
  // anew: `<w:rPr><w:b/></w:rPr>` gives `<w:b/>`, and `<w:rPr/>` or an empty string gives nothing.
  return elementOfChildren("w:rPr", [
    ...inOrder,
    properties.replace(/^<w:rPr\/?>|<\/w:rPr>$/g, ""),
  ]);
}

export const serializeFrameProperties = (frame: FrameProperties | undefined): string =>
  elementOfAttributes("w:framePr", {
    "w:w": frame?.width,
    "w:h": frame?.height,
    "w:hAnchor": frame?.hAnchor,
    "w:vAnchor": frame?.vAnchor,
    "w:x": frame?.x,
    "w:y": frame?.y,
    "w:xAlign": frame?.xAlign,
    "w:yAlign": frame?.yAlign,
    "w:wrap": frame?.wrap,
  });

/**
 * A numId of 0 must be written and not taken for missing, since it is how the format takes a list
 * away that a style would give.
 */
export const serializeNumbering = (numPr: NumberingReference | undefined): string =>
  elementOfChildren("w:numPr", [
    elementOfValue("w:ilvl", numPr?.ilvl),
    elementOfValue("w:numId", numPr?.numId),
  ]);

/**
 * The sides stand in the order that the format prescribes, whatever their order in the model.
 */
export const serializeParagraphBorders = (borders: ParagraphBorders | undefined): string =>
  elementOfChildren("w:pBdr", [
    serializeSide(borders?.top, "top"),
    serializeSide(borders?.left, "left"),
    serializeSide(borders?.bottom, "bottom"),
    serializeSide(borders?.right, "right"),
    serializeSide(borders?.between, "between"),
    serializeSide(borders?.bar, "bar"),
  ]);

/** Also names a line that is lacking, where a style or table would give one. */
export const serializeSide = (border: BorderSpec | undefined, name: string): string =>
  border && isNoBorder(border) ? `<w:${name} w:val="nil"/>` : serializeBorder(border, name);

const isNoBorder = ({ style }: BorderSpec) => style === "none" || style === "nil";

/**
 * No line gives no element here, while `serializeSide` writes `nil` for it. Choose that one where
 * an inherited line has to be switched off.
 */
export function serializeBorder(border: BorderSpec | undefined, name: string): string {
  if (!border || isNoBorder(border)) return "";
  const { style, size, space, color, shadow, frame } = border;
  // An automatic colour wins over an rgb value that is also set. Shadow and frame are written only
  // when true.
  return element(`w:${name}`, {
    "w:val": style,
    "w:sz": size,
    "w:space": space,
    "w:color": color?.auto ? "auto" : color?.rgb,
    ...themeColorAttributes(color),
    "w:shadow": shadow ? "true" : undefined,
    "w:frame": frame ? "true" : undefined,
  });
}

/**
 * An empty or missing list gives no `w:tabs`. The leader "none" is left out, as it equals having
 * no leader.
 */
export const serializeTabStops = (tabs: readonly TabStop[] = []): string =>
  elementOfChildren(
    "w:tabs",
    tabs.map(({ alignment, position, leader }) =>
      element("w:tab", {
        "w:val": alignment,
        "w:pos": position,
        "w:leader": leader === "none" ? undefined : leader,
      }),
    ),
  );

export const serializeSpacing = (formatting: ParagraphFormatting): string =>
  elementOfAttributes("w:spacing", {
    "w:before": formatting.spaceBefore,
    "w:after": formatting.spaceAfter,
    "w:line": formatting.lineSpacing,
    "w:lineRule": formatting.lineSpacingRule,
    "w:beforeAutospacing": flagValue(formatting.beforeAutospacing),
    "w:afterAutospacing": flagValue(formatting.afterAutospacing),
  });

/**
 * Null and undefined leave the attribute out, whereas false writes 0, which can overrule a style.
 */
const flagValue = (flag: boolean | null | undefined) => (flag == null ? undefined : Number(flag));

/**
 * The model keeps one signed first-line value and a flag, the format two attributes without a
 * sign. With the flag, -360 becomes `w:hanging="360"`; without it, 360 becomes
 * `w:firstLine="360"`. The two are never written together, and the flag without a value writes
 * neither.
 */
export function serializeIndentation(formatting: ParagraphFormatting): string {
  const { indentLeft, indentRight, indentFirstLine: firstLine, hangingIndent } = formatting;
  return elementOfAttributes("w:ind", {
    "w:left": indentLeft,
    "w:right": indentRight,
    "w:hanging": hangingIndent && firstLine != null ? Math.abs(firstLine) : undefined,
    // Also 0: the style may indent the line.
    "w:firstLine": hangingIndent ? undefined : firstLine,
  });
}

/**
 * Passes on the earlier formatting alone, without change records, so the recursion ends after one
 * step. The children are taken out of their `w:pPr` and wrapped again for the record, which keeps
 * an empty `w:pPr` when there was no earlier formatting.
 */
export const serializeParagraphPropertyChange = (change: ParagraphPropertyChange): string => {
  const previous = extractPPrInner(serializeParagraphFormatting(change.previousFormatting));
  return serializePropertyChange("pPr", change, elementOfChildren("w:pPr", [previous]));
};
