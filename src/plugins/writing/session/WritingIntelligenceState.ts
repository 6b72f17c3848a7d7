import type {
  CorrectionEvent,
  ParagraphMetric,
  PauseEvent,
  WritingMood,
} from "../../../services/records/writingSession";
import { buildParagraphMetrics } from "./buildParagraphMetrics";
import { detectMood } from "./detectMood";
import { measurePace, rollingWpm, toWords } from "./typingPace";
import type { WritingSessionBuffer } from "./WritingSessionBuffer";

/** What is drawn over the pages: how fluent the paragraphs came, or where the author paused. */
export type WritingOverlay = "none" | "confidence" | "hesitation";

/** The running session as the author sees it. */
export interface WritingIntelligenceState {
  /** Whether a session runs. */
  isActive: boolean;
  /** Empty without a session. */
  sessionId: string;
  currentWpm: number;
  peakWpm: number;
  /** Null until something was written. */
  currentMood: WritingMood | null;
  totalWordsTyped: number;
  /** Characters deleted for each hundred typed, with one decimal. */
  backspaceRate: number;
  pauseCount: number;
  sessionDurationMs: number;
  activeOverlay: WritingOverlay;
  paragraphMetrics: readonly ParagraphMetric[];
  pauseEvents: readonly PauseEvent[];
  correctionEvents: readonly CorrectionEvent[];
}

export const buildEmptyPanelState = (): WritingIntelligenceState => ({
  isActive: false,
  sessionId: "",
  currentWpm: 0,
  peakWpm: 0,
  currentMood: null,
  totalWordsTyped: 0,
  backspaceRate: 0,
  pauseCount: 0,
  sessionDurationMs: 0,
  activeOverlay: "none",
  paragraphMetrics: [],
  pauseEvents: [],
  correctionEvents: [],
});

/** Notes a new peak of the speed. */
export function buildPanelState(
  session: WritingSessionBuffer,
  activeOverlay: WritingOverlay,
): WritingIntelligenceState {
  const now = Date.now();
  const paragraphs = session.paragraphs.getAll();
  const pace = measurePace(session, now);
  const currentWpm = rollingWpm(session.keystrokeTimestamps, now);
  session.peakWpm = Math.max(session.peakWpm, currentWpm);
  return {
    isActive: true,
    sessionId: session.sessionId,
    currentWpm,
    peakWpm: session.peakWpm,
    currentMood: paragraphs.length > 0 ? detectMood(pace) : null,
    totalWordsTyped: toWords(session.totalCharsTyped),
    backspaceRate: Math.round(pace.deletionRatio * 1000) / 10,
    pauseCount: session.pauseEvents.length,
    sessionDurationMs: now - session.startTime,
    activeOverlay,
    paragraphMetrics: buildParagraphMetrics(paragraphs),
    pauseEvents: session.pauseEvents,
    correctionEvents: session.correctionEvents,
  };
}
