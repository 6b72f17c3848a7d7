/*
 * Works out the height of a line and its parts above and below the baseline, from a font size in
 * points, the metrics of the font and the spacing of the paragraph. The natural height is counted
 * in whole twips first, then the spacing rule turns it into the final height in pixels. An empty
 * paragraph goes the same way, with metrics looked up from its font.
 */
import { DEFAULT_SINGLE_LINE_RATIO } from "../../editor/schema/marks/fontMapping";
import { sum } from "../../model/sum";
import { pixelsToTwips, ptToPx, twipsToPixels } from "../../model/units";
import type { ParagraphSpacing } from "../flow/flowBlock";
import {
  DEFAULT_ASCENT_RATIO,
  DEFAULT_DESCENT_RATIO,
  type FontMetrics,
  getFontMetrics,
} from "./textMetrics";

/** Pixels. */
export interface LineTypography {
  ascent: number;
  descent: number;
  lineHeight: number;
  /** What wide line spacing adds below the text; absent when there is nothing. */
  spaceBelow?: number;
}

/** Of a line whose highest font has that size in points. It has whole twips, as in print. */
export function calculateTypographyMetrics(
  fontSize: number,
  spacing: ParagraphSpacing = {},
  metrics?: FontMetrics,
): LineTypography {
  const px = ptToPx(fontSize);
  const lineParts = metrics?.lineParts ?? [DEFAULT_SINGLE_LINE_RATIO];
  // Each part is rounded before they are added, which can differ from rounding their sum: at 10
  // points, parts of 0.752 and 0.252 give 150 + 50 = 200 twips, not 201.
  const singleTwips = sum(lineParts.map((part) => Math.round(pixelsToTwips(px * part))));
  const typography: LineTypography = {
    ascent: metrics?.ascent ?? px * DEFAULT_ASCENT_RATIO,
    descent: metrics?.descent ?? px * DEFAULT_DESCENT_RATIO,
    lineHeight: calculateLineHeight(singleTwips, spacing),
  };
  const { line = 1, lineUnit } = spacing;
  if (lineUnit === "multiplier" && line > 1) {
    typography.spaceBelow = typography.lineHeight - twipsToPixels(singleTwips);
  }
  return typography;
}

/**
 * The order of the checks matters: a rule of "exact" or "atLeast" wins over the unit, and what
 * remains is taken as a multiple of the natural height.
 */
function calculateLineHeight(singleTwips: number, { line, lineUnit, lineRule }: ParagraphSpacing) {
  const single = twipsToPixels(singleTwips);
  if (line === undefined) return single;
  if (lineRule === "exact") return line;
  if (lineRule === "atLeast") return Math.max(line, single);
  if (lineUnit === "px") return line;
  // 1.15 * 100 falls just short of 115 in floating point, so without the rounding `floor` could
  // lose a twip. With 269 twips, 1.15 gives 309.35, so 309 twips or 20.6 pixels.
  return twipsToPixels(Math.floor((singleTwips * Math.round(line * 100)) / 100));
}

export function calculateEmptyParagraphMetrics(
  fontSize: number,
  spacing?: ParagraphSpacing,
  fontFamily?: string,
): LineTypography {
  return calculateTypographyMetrics(fontSize, spacing, getFontMetrics({ fontSize, fontFamily }));
}
