/*
 * Translates run formatting into ProseMirror marks and back. The way to marks is delegated to the
 * schema; the way back looks up each mark by its type name in a table of small functions and
 * merges the partial records that these return. A mark without an entry in the table adds nothing.
 */
import type { Mark } from "prosemirror-model";
import { HIGHLIGHT_COLORS } from "../../model/colors";
import { definedFields } from "../../model/definedFields";
import type { Mutable, TextFormatting } from "../../model/formatting";
import { defaultFormattingToMarks } from "../schema/defaultTextFormatting";
import { markAttrs } from "../schema/markAttrs";
import { schema } from "../schema/schema";
import { setFields } from "../schema/setFields";

/** The marks that show a run's formatting. */
export const textFormattingToMarks = (formatting: TextFormatting = {}): readonly Mark[] =>
  defaultFormattingToMarks(formatting, schema);

/** The formatting that a run needs to look as the marks say; empty when they say nothing. */
export function marksToTextFormatting(marks: readonly Mark[]): TextFormatting {
  const formatting: Mutable<TextFormatting> = {};
  // Where two marks set the same field, as superscript and subscript both set `vertAlign`, the
  // later one wins. The table is a `const` declared below, which works because it is read only
  // when this function runs.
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
    // A hex colour becomes shading, without its optional "#": "#FFEE00" gives the fill "FFEE00". A
    // colour name does not match and goes on to the check against the set below.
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
    // `cs` stands after the spread, so the ascii font replaces any `cs` that the mark itself has.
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
