/*
 * Names the mood of a writing pace by thresholds tried from top to bottom, with the speed taken
 * relative to BASELINE_WPM.
 */
import type { WritingMood } from "../../../services/records/writingSession";
import type { WritingPace } from "./typingPace";

/** Words per minute of an author who is neither quick nor slow. */
export const BASELINE_WPM = 40;

/** The first that fits. */
export function detectMood(pace: WritingPace): WritingMood {
  const { deletionRatio, pauseRatio, rhythmVariance } = pace;
  const speedRatio = pace.avgSpeed / BASELINE_WPM;
  if (deletionRatio > 0.5 && rhythmVariance > 200) return "frustrated";
  if (speedRatio < 0.7 && deletionRatio > 0.3 && pauseRatio > 0.4) return "struggling";
  if (pauseRatio > 0.4 && deletionRatio < 0.2 && speedRatio < 0.8) return "analytical";
  // Must stand before the creative test, whose limits take in all of these: 50 words a minute are
  // a ratio of 1.25.
  if (speedRatio > 1.2 && deletionRatio < 0.1 && pauseRatio < 0.2) return "flowing";
  // A session without typing or pauses has ratios of 0 and ends here.
  if (deletionRatio < 0.1 && pauseRatio < 0.25) return "creative";
  if (speedRatio < 0.6 && pauseRatio > 0.3) return "tired";
  return "analytical";
}
