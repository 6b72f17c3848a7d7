import type { NumberingReference } from "../../../model/formatting";
import type { ParagraphAttrs } from "../base/nodeAttrs";
import { paragraphToStyle, toCssText } from "../marks/formattingToCss";

const LIST_INDENT_TWIPS = 720;

/** The inline style of a paragraph's element. */
export function paragraphAttrsToDOMStyle(attrs: ParagraphAttrs): string {
  return toCssText(
    paragraphToStyle({
      alignment: attrs.alignment ?? undefined,
      spaceBefore: attrs.spaceBefore ?? 0,
      spaceAfter: attrs.spaceAfter ?? 0,
      lineSpacing: attrs.lineSpacing ?? undefined,
      lineSpacingRule: attrs.lineSpacingRule ?? undefined,
      indentLeft: attrs.indentLeft ?? listIndent(attrs.numPr),
      indentRight: attrs.indentRight ?? 0,
      indentFirstLine: attrs.indentFirstLine ?? 0,
      hangingIndent: attrs.hangingIndent ?? false,
      borders: attrs.borders ?? undefined,
      shading: attrs.shading ?? undefined,
    }),
  );
}

const listIndent = (numPr: NumberingReference | null) =>
  numPr?.numId ? ((numPr.ilvl ?? 0) + 1) * LIST_INDENT_TWIPS : 0;

/** The class names of a list paragraph; "" outside lists. */
export function getListClass(
  numPr: NumberingReference | null,
  listIsBullet: boolean | null,
  listNumFmt: string | null,
): string {
  if (!numPr?.numId) return "";
  const level = `docx-list-level-${numPr.ilvl ?? 0}`;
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
