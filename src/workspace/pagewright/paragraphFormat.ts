/*
 * Turns the spacing, line height and indents of an editor paragraph into one Pagewright paragraph
 * record. The attributes are read once, two helpers each give a part of the record, and the parts
 * are spread into one object. Lengths go from twips to pixels, and an attribute that is null
 * becomes undefined on the way.
 */
import type { Node } from "prosemirror-model";
import { type ParagraphAttrs, paragraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { shownIndents } from "../../editor/schema/paragraphs/listItems";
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

/**
 * The divisor for a spacing whose rule is neither "exact" nor "atLeast": 360 gives a multiplier of
 * 360 / 240 = 1.5.
 */
const LINE = 240;

function lineHeight({ lineSpacing, lineSpacingRule }: ParagraphAttrs): PagewrightParagraphFormat {
  // Zero or less would give a line without height, so neither of the two height fields is set.
  if (lineSpacing === null || lineSpacing <= 0) return {};
  return lineSpacingRule === "exact" || lineSpacingRule === "atLeast"
    ? { lineHeightPx: twipsToPixels(lineSpacing) }
    : { lineHeightMultiplier: lineSpacing / LINE };
}

function indents(attrs: ParagraphAttrs): PagewrightParagraphFormat {
  const { indentLeft, indentFirstLine, hangingIndent } = shownIndents(attrs);
  // With a hanging indent the result is negative whichever sign was stored: 24 and -24 both become
  // -24. Zero and undefined pass through as they are.
  const firstLinePx = toPixels(indentFirstLine);
  return {
    indentLeftPx: toPixels(indentLeft),
    indentRightPx: toPixels(attrs.indentRight),
    firstLineIndentPx: firstLinePx && hangingIndent ? -Math.abs(firstLinePx) : firstLinePx,
  };
}
