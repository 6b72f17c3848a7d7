import type { NumberingReference } from "../../../model/formatting";
import type { ParagraphAttrs } from "../base/nodeAttrs";
import { paragraphToStyle, toCssText } from "../marks/formattingToCss";
import { shownIndents } from "./listItems";

/** The inline style of a paragraph's element. */
export function paragraphAttrsToDOMStyle(attrs: ParagraphAttrs): string {
  // The three indent values come from shownIndents and not straight from the attributes, because
  // those of a list item may be left to its list.
  const { indentLeft, indentFirstLine, hangingIndent } = shownIndents(attrs);
  // Unset spacing and indents are passed as 0, whereas unset alignment, line spacing, borders and
  // shading are passed as undefined.
  return toCssText(
    paragraphToStyle({
      alignment: attrs.alignment ?? undefined,
      spaceBefore: attrs.spaceBefore ?? 0,
      spaceAfter: attrs.spaceAfter ?? 0,
      lineSpacing: attrs.lineSpacing ?? undefined,
      lineSpacingRule: attrs.lineSpacingRule ?? undefined,
      indentLeft: indentLeft ?? 0,
      indentRight: attrs.indentRight ?? 0,
      indentFirstLine: indentFirstLine ?? 0,
      hangingIndent: hangingIndent ?? false,
      borders: attrs.borders ?? undefined,
      shading: attrs.shading ?? undefined,
    }),
  );
}

/** The class names of a list paragraph; "" outside lists. */
export function getListClass(
  numPr: NumberingReference | null,
  listIsBullet: boolean | null,
  listNumFmt: string | null,
): string {
  // A numId of 0 counts as no list, just like a missing one.
  if (!numPr?.numId) return "";
  const level = `docx-list-level-${numPr.ilvl ?? 0}`;
  // A lowerRoman item with ilvl 1 gets "docx-list-numbered docx-list-lower-roman
  // docx-list-level-1". Bullets ignore the number format.
  return listIsBullet
    ? `docx-list-bullet ${level}`
    : `docx-list-numbered ${numFmtToClass(listNumFmt)} ${level}`;
}

const NUMBER_FORMAT_CLASSES = new Map([
  ["upperRoman", "docx-list-upper-roman"],
  ["lowerRoman", "docx-list-lower-roman"],
  ["upperLetter", "docx-list-upper-alpha"],
  ["lowerLetter", "docx-list-lower-alpha"],
]);
export const numFmtToClass = (numFmt: string | null | undefined) =>
  NUMBER_FORMAT_CLASSES.get(numFmt ?? "") ?? "docx-list-decimal";
