/*
 * Makes the record of a session from its buffer: totals, pace and mood for the whole, and metrics
 * for each paragraph that the buffer lists. It serves a snapshot of a running session as well as
 * the last one at its end.
 */
import type { WritingSession } from "../../../services/records/writingSession";
import { buildParagraphMetrics } from "./buildParagraphMetrics";
import { detectMood } from "./detectMood";
import { measurePace, toWords } from "./typingPace";
import type { WritingSessionBuffer } from "./WritingSessionBuffer";

/** The session until now, as the service keeps it. */
export function buildWritingSession(session: WritingSessionBuffer): WritingSession {
  const { sessionId, bookId, startTime, peakWpm, pauseEvents, correctionEvents } = session;
  // One reading of the clock serves the duration and the pace, so both speak of the same span.
  const endTime = Date.now();
  const pace = measurePace(session, endTime);
  // Each count is rounded before the subtraction: 12 characters typed and 8 deleted are 2 words
  // each, so the net is 0.
  const wordsTyped = toWords(session.totalCharsTyped);
  const wordsDeleted = toWords(session.totalCharsDeleted);
  return {
    sessionId,
    bookId,
    startTime,
    endTime,
    durationMs: endTime - startTime,
    wordsTyped,
    wordsDeleted,
    netWordsAdded: Math.max(wordsTyped - wordsDeleted, 0),
    avgWpm: pace.avgSpeed,
    peakWpm,
    backspaceRate: pace.deletionRatio * 100,
    pauseEvents: [...pauseEvents],
    correctionEvents: [...correctionEvents],
    paragraphMetrics: buildParagraphMetrics(session.paragraphs.getAll()),
    moodSnapshot: { detectedMood: detectMood(pace), ...pace },
  };
}
