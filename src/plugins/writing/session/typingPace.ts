import { sum } from "../../../model/sum";
import type { WritingSessionBuffer } from "./WritingSessionBuffer";

/** Characters that count as one word. */
const AVG_WORD_CHARS = 5;
/** Nobody writes faster: what was pasted would show absurd figures. */
const MAX_WPM = 300;
/** What the current speed goes by. */
const WPM_WINDOW_MS = 30_000;
/** A longer gap between two insertions is a pause and no rhythm. */
const RHYTHM_GAP_MS = 2000;
/** Minutes: a moment is too short for a speed. */
const MIN_MINUTES = 0.01;

export const toWords = (characters: number): number => Math.round(characters / AVG_WORD_CHARS);

/** Words per minute. */
export function measureSpeed(characters: number, durationMs: number): number {
  const minutes = Math.max(durationMs / 60_000, MIN_MINUTES);
  return Math.min(Math.round(characters / AVG_WORD_CHARS / minutes), MAX_WPM);
}

/** The current speed, of the last half minute. `timestamps` are ascending. */
export function rollingWpm(timestamps: readonly number[], now: number): number {
  let first = 0;
  let end = timestamps.length;
  while (first < end) {
    const middle = (first + end) >> 1;
    if ((timestamps[middle] ?? 0) < now - WPM_WINDOW_MS) first = middle + 1;
    else end = middle;
  }
  return measureSpeed(timestamps.length - first, WPM_WINDOW_MS);
}

/** How unevenly the author types: the standard deviation of the gaps, in milliseconds. */
export function computeRhythmVariance(timestamps: readonly number[]): number {
  if (timestamps.length < 4) return 0;
  const gaps = timestamps
    .slice(1)
    .map((time, index) => time - (timestamps[index] ?? time))
    .filter((gap) => gap < RHYTHM_GAP_MS);
  if (gaps.length < 2) return 0;
  const mean = average(gaps);
  return Math.sqrt(average(gaps.map((gap) => (gap - mean) ** 2)));
}

const average = (values: readonly number[]) => sum(values) / values.length;

/** What decides the writing mood. Characters deleted are per character typed, pauses per time. */
export interface WritingPace {
  avgSpeed: number;
  deletionRatio: number;
  pauseRatio: number;
  rhythmVariance: number;
}

export function measurePace(session: WritingSessionBuffer, now: number): WritingPace {
  const { totalCharsTyped, totalCharsDeleted, pauseEvents, keystrokeTimestamps } = session;
  const elapsedMs = now - session.startTime;
  const pausedMs = sum(pauseEvents.map(({ durationMs }) => durationMs));
  return {
    avgSpeed: measureSpeed(totalCharsTyped, elapsedMs),
    deletionRatio: totalCharsTyped > 0 ? totalCharsDeleted / totalCharsTyped : 0,
    pauseRatio: elapsedMs > 0 ? pausedMs / elapsedMs : 0,
    rhythmVariance: computeRhythmVariance(keystrokeTimestamps),
  };
}
