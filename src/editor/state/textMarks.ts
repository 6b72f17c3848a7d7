import type { Mark } from "prosemirror-model";
import { HIGHLIGHT_COLORS } from "../../model/colors";
import { definedFields } from "../../model/definedFields";
import type { Mutable, TextFormatting } from "../../model/formatting";
import { markAttrs } from "../schema/markAttrs";
import { schema } from "../schema/schema";
import { setFields } from "./setFields";

/** The marks that show a run's formatting. */
export function textFormattingToMarks(formatting: TextFormatting | undefined): readonly Mark[] {
  if (!formatting) return [];
  const { marks } = schema;
  const { underline, color, fontFamily, emphasisMark } = formatting;
  const { spacing = null, position = null, scale = null, kerning = null } = formatting;
  const highlight = highlightOf(formatting);
  const list: Mark[] = [];
  if (formatting.bold) list.push(marks.bold.create());
  if (formatting.italic) list.push(marks.italic.create());
  if (underline && underline.style !== "none") {
    list.push(marks.underline.create({ style: underline.style, color: underline.color ?? null }));
  }
  if (formatting.strike || formatting.doubleStrike) {
    list.push(marks.strike.create({ double: formatting.doubleStrike ?? false }));
  }
  if (color && !color.auto) {
    const { rgb = null, themeColor = null, themeTint = null, themeShade = null } = color;
    list.push(marks.textColor.create({ rgb, themeColor, themeTint, themeShade }));
  }
  if (highlight) list.push(marks.highlight.create({ color: highlight }));
  if (formatting.fontSize) list.push(marks.fontSize.create({ size: formatting.fontSize }));
  if (fontFamily) {
    const { ascii = null, hAnsi = null, asciiTheme = null } = fontFamily;
    list.push(marks.fontFamily.create({ ascii, hAnsi, asciiTheme }));
  }
  if (formatting.vertAlign === "superscript") list.push(marks.superscript.create());
  if (formatting.vertAlign === "subscript") list.push(marks.subscript.create());
  if (formatting.allCaps) list.push(marks.allCaps.create());
  if (formatting.smallCaps) list.push(marks.smallCaps.create());
  if ((spacing ?? position ?? scale ?? kerning) !== null) {
    list.push(marks.characterSpacing.create({ spacing, position, scale, kerning }));
  }
  if (formatting.emboss) list.push(marks.emboss.create());
  if (formatting.imprint) list.push(marks.imprint.create());
  if (formatting.shadow) list.push(marks.textShadow.create());
  if (emphasisMark && emphasisMark !== "none") {
    list.push(marks.emphasisMark.create({ type: emphasisMark }));
  }
  if (formatting.outline) list.push(marks.textOutline.create());
  return list;
}

/** A highlight in a colour that the file format has no name for is kept as the run's shading. */
function highlightOf({ highlight, shading }: TextFormatting): string | undefined {
  if (highlight) return highlight === "none" ? undefined : highlight;
  return shading?.pattern === "clear" ? shading.fill?.rgb : undefined;
}

/** The formatting that a run needs to look as the marks say; empty when they say nothing. */
export function marksToTextFormatting(marks: readonly Mark[]): TextFormatting {
  const formatting: Mutable<TextFormatting> = {};
  for (const mark of marks) Object.assign(formatting, FORMATTING_OF_MARK[mark.type.name]?.(mark));
  return formatting;
}

const FORMATTING_OF_MARK: Readonly<Record<string, (mark: Mark) => TextFormatting>> = {
  bold: () => ({ bold: true, boldCs: true }),
  italic: () => ({ italic: true, italicCs: true }),
  underline(mark) {
    const { style, color } = markAttrs<"underline">(mark);
    return { underline: definedFields({ style: style || "single", color: color ?? undefined }) };
  },
  strike: (mark) => (markAttrs<"strike">(mark).double ? { doubleStrike: true } : { strike: true }),
  textColor: (mark) => ({ color: setFields(markAttrs<"textColor">(mark)) }),
  highlight(mark) {
    const { color } = markAttrs<"highlight">(mark);
    const rgb = /^#?([\da-f]{6})$/i.exec(color)?.[1];
    if (rgb) return { shading: { pattern: "clear", fill: { rgb } } };
    // Any other CSS colour would make the file invalid.
    return HIGHLIGHT_COLORS.has(color) ? { highlight: color } : {};
  },
  fontSize(mark) {
    const { size } = markAttrs<"fontSize">(mark);
    return { fontSize: size, fontSizeCs: size };
  },
  fontFamily(mark) {
    const family = markAttrs<"fontFamily">(mark);
    return { fontFamily: setFields({ ...family, cs: family.ascii }) };
  },
  superscript: () => ({ vertAlign: "superscript" }),
  subscript: () => ({ vertAlign: "subscript" }),
  allCaps: () => ({ allCaps: true }),
  smallCaps: () => ({ smallCaps: true }),
  characterSpacing: (mark) => setFields(markAttrs<"characterSpacing">(mark)),
  emboss: () => ({ emboss: true }),
  imprint: () => ({ imprint: true }),
  textShadow: () => ({ shadow: true }),
  emphasisMark: (mark) => ({ emphasisMark: markAttrs<"emphasisMark">(mark).type || "dot" }),
  textOutline: () => ({ outline: true }),
};
