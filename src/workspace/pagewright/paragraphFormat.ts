import type { Node } from "prosemirror-model";
import { type ParagraphAttrs, paragraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { definedFields } from "../../model/definedFields";
import { twipsToPixels } from "../../model/units";
import type { PagewrightParagraphFormat } from "./pagewrightRecords";

/** Without the heights of tables and pictures. */
export function extractParagraphFormat(paragraph: Node): PagewrightParagraphFormat {
  const attrs = paragraphAttrs(paragraph);
  return definedFields({
    spacingBeforePx: toPixels(attrs.spaceBefore),
    spacingAfterPx: toPixels(attrs.spaceAfter),
    ...lineHeight(attrs),
    ...indents(attrs),
  });
}

const toPixels = (twips: number | null) => (twips === null ? undefined : twipsToPixels(twips));

const LINE = 240;

function lineHeight({ lineSpacing, lineSpacingRule }: ParagraphAttrs): PagewrightParagraphFormat {
  if (lineSpacing === null || lineSpacing <= 0) return {};
  return lineSpacingRule === "exact" || lineSpacingRule === "atLeast"
    ? { lineHeightPx: twipsToPixels(lineSpacing) }
    : { lineHeightMultiplier: lineSpacing / LINE };
}

// Twips. A list has these indents when nothing else is set.
const LEVEL_INDENT = 720;
const HANGING_INDENT = 360;

function indents(attrs: ParagraphAttrs): PagewrightParagraphFormat {
  const { numPr, indentLeft, indentFirstLine, hangingIndent } = attrs;
  const isPlainList = Boolean(numPr?.numId) && indentLeft === null;
  const isPlainHanging = isPlainList && indentFirstLine === null;
  const firstLinePx = toPixels(isPlainHanging ? HANGING_INDENT : indentFirstLine);
  const hangs = isPlainHanging || hangingIndent;
  return {
    indentLeftPx: toPixels(isPlainList ? ((numPr?.ilvl ?? 0) + 1) * LEVEL_INDENT : indentLeft),
    indentRightPx: toPixels(attrs.indentRight),
    firstLineIndentPx: firstLinePx && hangs ? -Math.abs(firstLinePx) : firstLinePx,
  };
}
