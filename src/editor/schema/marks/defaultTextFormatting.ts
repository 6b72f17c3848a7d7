/*
 * Translates text formatting of the document model into ProseMirror marks and back. The way to
 * marks builds a list field by field; the way back looks up each mark's name in a table and merges
 * the results, and storedMarksToTextFormatting then narrows them to what a paragraph remembers.
 * The table covers less than the first direction: allCaps or emboss, for example, become marks but
 * are dropped on the way back.
 */
import type { Mark } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import type { TextFormatting } from "../../../model/formatting";
import type { EditorSchema } from "../base/editorSchema";
import { markAttrs } from "../base/markAttrs";
import { setFields } from "../base/setFields";

/** The marks for text that looks like this. */
export function defaultFormattingToMarks(
  formatting: TextFormatting,
  { marks }: EditorSchema,
): Mark[] {
  const { underline, color, fontSize, fontFamily, vertAlign } = formatting;
  const { strike, doubleStrike, spacing, position, scale, kerning, emphasisMark } = formatting;
  const highlight = highlightOf(formatting);
  const list: Mark[] = [];
  if (formatting.bold) list.push(marks.bold.create());
  if (formatting.italic) list.push(marks.italic.create());
  // A style of "none" says outright that there is no line, so it makes no mark.
  if (underline && underline.style !== "none") list.push(marks.underline.create(underline));
  // One mark stands for both flags, and double wins if both are set. With strike alone
  // doubleStrike is undefined, and create fills in the attribute's default.
  if (strike || doubleStrike) list.push(marks.strike.create({ double: doubleStrike }));
  if (color && !color.auto) list.push(marks.textColor.create(color));
  if (highlight) list.push(marks.highlight.create({ color: highlight }));
  if (fontSize) list.push(marks.fontSize.create({ size: fontSize }));
  if (fontFamily) list.push(marks.fontFamily.create(fontFamily));
  // The two values are also the names of the marks; another value, or none, adds nothing.
  if (vertAlign === "superscript" || vertAlign === "subscript") {
    list.push(marks[vertAlign].create());
  }
  if (formatting.allCaps) list.push(marks.allCaps.create());
  if (formatting.smallCaps) list.push(marks.smallCaps.create());
  // The chain yields the first value that is set, and 0 counts as set: with only position 0 the
  // mark is still made.
  if ((spacing ?? position ?? scale ?? kerning) !== undefined) {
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
  // A highlight of "none" ends the search, so the shading is not used in its place.
  if (highlight) return highlight === "none" ? undefined : highlight;
  return shading?.pattern === "clear" ? shading.fill?.rgb : undefined;
}

/**
 * What the marks say of that part of the formatting that the toolbar offers; of two that say the same
 * thing the later one.
 */
export const marksToFormatting = (marks: readonly Mark[]): TextFormatting =>
  Object.assign({}, ...marks.map((mark) => FORMATTING_OF_MARK[mark.type.name]?.(mark)));

/**
 * A name without an entry gives undefined, which Object.assign skips. Superscript and subscript
 * fill the same field, so the later mark wins.
 */
const FORMATTING_OF_MARK: Readonly<Record<string, (mark: Mark) => TextFormatting>> = {
  bold: () => ({ bold: true }),
  italic: () => ({ italic: true }),
  underline: (mark) => ({
    underline: { style: "single", ...setFields(markAttrs<"underline">(mark)) },
  }),
  // Sets just one of the two flags.
  strike: (mark) => (markAttrs<"strike">(mark).double ? { doubleStrike: true } : { strike: true }),
  textColor: (mark) => ({ color: setFields(markAttrs<"textColor">(mark)) }),
  highlight: (mark) => ({ highlight: markAttrs<"highlight">(mark).color }),
  fontSize: (mark) => ({ fontSize: markAttrs<"fontSize">(mark).size }),
  fontFamily: (mark) => ({ fontFamily: setFields(markAttrs<"fontFamily">(mark)) }),
  superscript: () => ({ vertAlign: "superscript" }),
  subscript: () => ({ vertAlign: "subscript" }),
};

/** What a paragraph remembers of the marks chosen for its next text. */
export function storedMarksToTextFormatting(marks: readonly Mark[]): TextFormatting {
  // The underline keeps its style but not its colour, and a double strike is remembered as a plain
  // one: doubleStrike true becomes strike true.
  const { underline, strike, doubleStrike, fontFamily, ...others } = marksToFormatting(marks);
  return definedFields<TextFormatting>({
    ...others,
    underline: underline && { style: underline.style },
    strike: strike || doubleStrike,
    fontFamily: fontFamily && definedFields({ ascii: fontFamily.ascii, hAnsi: fontFamily.hAnsi }),
  });
}
