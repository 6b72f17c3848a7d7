import { sum } from "../../src/model/sum";
import type { WeeklyWritingStats, WritingProfile } from "../../src/services/records/writingProfile";
import type { WritingSession } from "../../src/services/records/writingSession";

const MINUTE_MS = 60_000;
const SHOWN_MISTAKES = 20;

/** What the author's sessions, newest first, show together. Days and hours are the machine's own. */
export function summarizeWriting(all: readonly WritingSession[]): WritingProfile {
  // A page that is closed leaves a session behind also when the book was only read.
  const sessions = all.filter(({ wordsTyped }) => wordsTyped > 0);
  if (sessions.length === 0) return { totalSessions: 0 };
  const typed = total(sessions, ({ wordsTyped }) => wordsTyped);
  const deleted = total(sessions, ({ wordsDeleted }) => wordsDeleted);
  const durationMs = total(sessions, (session) => session.durationMs);
  const pauses = total(sessions, ({ pauseEvents }) => pauseEvents.length);
  const minutes = Math.max(durationMs / MINUTE_MS, 1);
  return {
    totalSessions: sessions.length,
    totalWordsWritten: typed,
    avgWpm: wordsPerMinute(sessions),
    avgCorrectionRate: typed > 0 ? Math.min(deleted / typed, 1) : 0,
    weeklyStats: [...groupBy(sessions, ({ startTime }) => mondayBefore(startTime))].map(toWeek),
    styleSummary: {
      preferredTimeOfDay: preferredTimeOfDay(sessions),
      avgSessionDurationMs: Math.round(durationMs / sessions.length),
      avgPauseFrequency: Math.round((pauses / minutes) * 10) / 10,
    },
    topMistakes: topMistakes(sessions),
  };
}

function wordsPerMinute(sessions: readonly WritingSession[]): number {
  const durationMs = total(sessions, (session) => session.durationMs);
  const words = total(sessions, ({ wordsTyped }) => wordsTyped);
  return Math.round(words / Math.max(durationMs / MINUTE_MS, 1));
}

function toWeek([weekStart, sessions]: [string, WritingSession[]]): WeeklyWritingStats {
  const durationMs = total(sessions, (session) => session.durationMs);
  const pausedMs = total(sessions, ({ pauseEvents }) => total(pauseEvents, (p) => p.durationMs));
  return {
    weekStart,
    avgWpm: wordsPerMinute(sessions),
    totalWords: total(sessions, ({ wordsTyped }) => wordsTyped),
    focusScore: Math.round(100 * (1 - Math.min(pausedMs / Math.max(durationMs, 1), 1))),
  };
}

function mondayBefore(time: number): string {
  const day = new Date(time);
  day.setDate(day.getDate() - ((day.getDay() + 6) % 7));
  const twoDigits = (value: number) => String(value).padStart(2, "0");
  return `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}`;
}

/** Where most of the words were written. */
function preferredTimeOfDay(sessions: readonly WritingSession[]): string | undefined {
  const parts = [
    ...groupBy(sessions, ({ startTime }) => partOfDay(new Date(startTime).getHours())),
  ];
  const words = (group: WritingSession[]) => total(group, ({ wordsTyped }) => wordsTyped);
  return parts.sort(([, a], [, b]) => words(b) - words(a))[0]?.[0];
}

function partOfDay(hour: number): string {
  if (hour < 5 || hour >= 21) return "night";
  if (hour < 12) return "morning";
  return hour < 17 ? "afternoon" : "evening";
}

/** Once is a change of mind, twice is a habit. */
const topMistakes = (sessions: readonly WritingSession[]): WritingProfile["topMistakes"] =>
  [
    ...groupBy(
      sessions.flatMap(({ correctionEvents }) => correctionEvents),
      ({ original, corrected }) => JSON.stringify([original, corrected]),
    ).values(),
  ]
    .filter((same) => same.length > 1)
    .sort((a, b) => b.length - a.length)
    .slice(0, SHOWN_MISTAKES)
    .map((same) => ({
      original: same[0]!.original,
      corrected: same[0]!.corrected,
      count: same.length,
    }));

const total = <T>(items: readonly T[], figure: (item: T) => number) => sum(items.map(figure));

/** In the order in which the groups are first met. */
function groupBy<T>(items: readonly T[], keyOf: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const item of items) {
    const key = keyOf(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
}
