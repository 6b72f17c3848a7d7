/*
 * Turns the typing counts of each paragraph into the figures that the session record keeps and
 * that the confidence colours are chosen by. paraIndex is the place in the list given.
 */
import { sum } from "../../../model/sum";
import type { ParagraphMetric } from "../../../services/records/writingSession";
import { BASELINE_WPM } from "./detectMood";
import type { ParagraphTyping } from "./TouchedParagraphs";
import { measureSpeed } from "./typingPace";

export const buildParagraphMetrics = (paragraphs: readonly ParagraphTyping[]): ParagraphMetric[] =>
  paragraphs.map((paragraph, paraIndex) => {
    const { from, to, charTyped, backspaces, corrections, pauses, typedAt } = paragraph;
    const durationMs = typedAt ? typedAt.last - typedAt.first : 0;
    // After a single letter the duration is 0, but measureSpeed counts at least 0.01 minutes: 1 /
    // 5 / 0.01 gives 20 words a minute.
    const avgWpm = measureSpeed(charTyped, durationMs);
    const totalPauseMs = sum(pauses.map((pause) => pause.durationMs));
    const deletionRatio = charTyped > 0 ? backspaces / charTyped : 0;
    // Before a second letter there is no time that a pause could be a part of.
    const pauseRatio = totalPauseMs / (durationMs || 1);
    // The score adds up to 40 points for speed and up to 30 each for few deletions and few pauses:
    // 20 words a minute, a deletion ratio of 0.1 and a pause ratio of 0.5 give 20 + 27 + 15 = 62.
    return {
      paraIndex,
      from,
      to,
      avgWpm,
      pauseCount: pauses.length,
      totalPauseMs,
      backspaceCount: backspaces,
      correctionCount: corrections,
      confidenceScore: Math.round(
        40 * Math.min(avgWpm / BASELINE_WPM, 1) +
          30 * Math.max(1 - deletionRatio, 0) +
          30 * Math.max(1 - pauseRatio, 0),
      ),
    };
  });
