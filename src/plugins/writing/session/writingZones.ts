import type { HighlightRange } from "../../overlays/boxes/HighlightOverlay";
import { buildParagraphMetrics } from "./buildParagraphMetrics";
import type { ParagraphTyping } from "./TouchedParagraphs";

/** Milliseconds after which a pause is shown as strongly as can be. */
const LONG_PAUSE_MS = 30_000;

/** Colours each paragraph by how fluently it came. */
export const listConfidenceRanges = (paragraphs: readonly ParagraphTyping[]): HighlightRange[] =>
  buildParagraphMetrics(paragraphs).map(({ paraIndex, from, to, confidenceScore }) => ({
    id: `wi-conf-${paraIndex}`,
    from,
    to,
    color: confidenceColor(confidenceScore),
  }));

function confidenceColor(score: number): string {
  if (score >= 70) return "rgba(34, 197, 94, 0.12)";
  return score >= 40 ? "rgba(250, 173, 20, 0.14)" : "rgba(239, 68, 68, 0.14)";
}

/** Tints each paragraph once for every pause in it. */
export const listHesitationRanges = (paragraphs: readonly ParagraphTyping[]): HighlightRange[] =>
  paragraphs
    .flatMap(({ from, to, pauses }) => pauses.map(({ durationMs }) => ({ from, to, durationMs })))
    .map(({ from, to, durationMs }, index) => ({
      id: `wi-hes-${index}`,
      from,
      to,
      color: hesitationColor(durationMs),
    }));

function hesitationColor(durationMs: number): string {
  const alpha = 0.06 + 0.14 * Math.min(durationMs / LONG_PAUSE_MS, 1);
  return `rgba(99, 102, 241, ${alpha.toFixed(3)})`;
}
