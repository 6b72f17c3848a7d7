/*
 * Turns the weekly sums of writing into the author's profile: figures over all weeks, an entry for
 * each week with writing in it, and the most frequent corrections. The overall figures come from
 * the added sums, not from the weeks' averages, so a week with more writing weighs more.
 */
import type { WeeklyWritingStats, WritingProfile } from "../../src/services/records/writingProfile";
import { addSums, type WritingSums, type WritingWeek } from "./writingWeeks";

const MINUTE_MS = 60_000;
const SHOWN_MISTAKES = 20;

/** What the author's weeks, newest first, show together. */
export function summarizeWriting(weeks: readonly WritingWeek[]): WritingProfile {
  const all = addSums(weeks);
  const { sessions, words, deletedWords, durationMs, pauses, timesOfDay, corrections } = all;
  // Weeks in which books were only read hold no session. Leaving here keeps the divisions by
  // `sessions` and `words` below from meeting a zero.
  if (sessions === 0) return { totalSessions: 0 };
  const minutes = Math.max(durationMs / MINUTE_MS, 1);
  return {
    totalSessions: sessions,
    totalWordsWritten: words,
    avgWpm: wordsPerMinute(all),
    avgCorrectionRate: Math.min(deletedWords / words, 1),
    weeklyStats: weeks.filter((week) => week.sessions > 0).map(describeWeek),
    styleSummary: {
      preferredTimeOfDay: largestFirst(Object.entries(timesOfDay))[0]?.[0],
      avgSessionDurationMs: Math.round(durationMs / sessions),
      avgPauseFrequency: Math.round((pauses / minutes) * 10) / 10,
    },
    // Once is a change of mind, twice is a habit.
    topMistakes: largestFirst(Object.entries(corrections).filter(([, count]) => count > 1))
      .slice(0, SHOWN_MISTAKES)
      .map(([texts, count]) => {
        // `toWeek` made the key as the JSON of both texts.
        const [original, corrected] = JSON.parse(texts);
        return { original, corrected, count };
      }),
  };
}

function describeWeek(week: WritingWeek): WeeklyWritingStats {
  const { weekStart, words, durationMs, pausedMs } = week;
  // One minute paused in ten gives a score of 90; pauses longer than the session give 0.
  return {
    weekStart,
    avgWpm: wordsPerMinute(week),
    totalWords: words,
    focusScore: Math.round(100 * (1 - Math.min(pausedMs / Math.max(durationMs, 1), 1))),
  };
}

/**
 * Less than a minute counts as one: 30 words in ten seconds are 30, not 180.
 */
const wordsPerMinute = ({ words, durationMs }: WritingSums) =>
  Math.round(words / Math.max(durationMs / MINUTE_MS, 1));

const largestFirst = (counts: [name: string, count: number][]) =>
  counts.toSorted(([, a], [, b]) => b - a);
