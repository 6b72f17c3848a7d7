import { DEFAULT_SINGLE_LINE_RATIO } from "../../editor/schema/marks/fontMapping";
import { ptToPx } from "../../model/units";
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

/** Of a line whose highest font has that size in points. */
export function calculateTypographyMetrics(
  fontSize: number,
  spacing: ParagraphSpacing = {},
  metrics?: FontMetrics,
): LineTypography {
  const px = ptToPx(fontSize);
  const single = px * (metrics?.singleLineRatio ?? DEFAULT_SINGLE_LINE_RATIO);
  const typography: LineTypography = {
    ascent: metrics?.ascent ?? px * DEFAULT_ASCENT_RATIO,
    descent: metrics?.descent ?? px * DEFAULT_DESCENT_RATIO,
    lineHeight: calculateLineHeight(single, spacing),
  };
  const { line = 1, lineUnit } = spacing;
  if (lineUnit === "multiplier" && line > 1) typography.spaceBelow = single * (line - 1);
  return typography;
}

function calculateLineHeight(single: number, { line, lineUnit, lineRule }: ParagraphSpacing) {
  if (line === undefined) return single;
  if (lineRule === "exact") return line;
  if (lineRule === "atLeast") return Math.max(line, single);
  return lineUnit === "px" ? line : single * line;
}

export function calculateEmptyParagraphMetrics(
  fontSize: number,
  spacing?: ParagraphSpacing,
  fontFamily?: string,
): LineTypography {
  return calculateTypographyMetrics(fontSize, spacing, getFontMetrics({ fontSize, fontFamily }));
}
