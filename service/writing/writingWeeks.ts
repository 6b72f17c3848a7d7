import { groupBy } from "../../src/model/inlines";
import { sum } from "../../src/model/sum";
import type { WritingSession } from "../../src/services/records/writingSession";
import type { Author } from "../store/Author";
import { leaveOutDamaged } from "../store/jsonFile";

/** What writing sessions add up to. */
export interface WritingSums {
  sessions: number;
  words: number;
  deletedWords: number;
  durationMs: number;
  pauses: number;
  pausedMs: number;
  /** Words by the time of the day. */
  timesOfDay: Counts;
  /** How often one text took the place of another, by the JSON of both. */
  corrections: Counts;
}

type Counts = Readonly<Record<string, number>>;

export interface WritingWeek extends WritingSums {
  /** Its Monday, as YYYY-MM-DD. */
  weekStart: string;
  /** When each session was last changed, by its file: what has changed since adds up to something else. */
  files: Counts;
}

/**
 * The author's weeks, newest first. Their sums are kept: a session holds every pause and every paragraph,
 * and years of them take seconds to read.
 */
export async function readWeeks(author: Author): Promise<WritingWeek[]> {
  const files = await author.listSessions();
  const stored = (await author.read<WritingWeek[]>("writing weeks").catch(leaveOutDamaged)) ?? [];
  const valid = stored.filter((week) =>
    Object.entries(week.files).every(([file, changedAt]) => files.get(file) === changedAt),
  );
  const known = new Set(valid.flatMap((week) => Object.keys(week.files)));
  const unknown = [...files].filter(([file]) => !known.has(file));
  if (unknown.length === 0 && valid.length === stored.length) return stored;
  const read = unknown.map(async ([file, changedAt]) => {
    const session = await author.readSession(file);
    return session ? [toWeek(session, { [file]: changedAt })] : [];
  });
  const weeks = joinWeeks([...valid, ...(await Promise.all(read)).flat()]);
  // They only save time, so a full disk may do without them.
  await author
    .update("writing weeks", () => weeks)
    .catch((error) => console.error("[service]", error));
  return weeks;
}

const joinWeeks = (weeks: readonly WritingWeek[]): WritingWeek[] =>
  groupBy(
    weeks.toSorted((a, b) => b.weekStart.localeCompare(a.weekStart)),
    ({ weekStart }) => weekStart,
  ).map(([weekStart, same]) => ({
    ...addSums(same),
    weekStart,
    files: Object.assign({}, ...same.map(({ files }) => files)),
  }));

/** Of a single session. Days and hours are the machine's own. */
function toWeek(session: WritingSession, files: Counts): WritingWeek {
  const { startTime, wordsTyped, wordsDeleted, durationMs, pauseEvents } = session;
  const start = new Date(startTime);
  const week = { ...addSums([]), weekStart: mondayBefore(start), files };
  // A page that is closed leaves a session behind also when the book was only read.
  if (wordsTyped <= 0) return week;
  const corrections = session.correctionEvents.map(({ original, corrected }) => ({
    [JSON.stringify([original, corrected])]: 1,
  }));
  return {
    ...week,
    sessions: 1,
    words: wordsTyped,
    deletedWords: wordsDeleted,
    durationMs,
    pauses: pauseEvents.length,
    pausedMs: sum(pauseEvents.map((pause) => pause.durationMs)),
    timesOfDay: { [timeOfDay(start.getHours())]: wordsTyped },
    corrections: addCounts(corrections),
  };
}

export function addSums(all: readonly WritingSums[]): WritingSums {
  const total = (figure: (sums: WritingSums) => number) => sum(all.map(figure));
  return {
    sessions: total(({ sessions }) => sessions),
    words: total(({ words }) => words),
    deletedWords: total(({ deletedWords }) => deletedWords),
    durationMs: total(({ durationMs }) => durationMs),
    pauses: total(({ pauses }) => pauses),
    pausedMs: total(({ pausedMs }) => pausedMs),
    timesOfDay: addCounts(all.map(({ timesOfDay }) => timesOfDay)),
    corrections: addCounts(all.map(({ corrections }) => corrections)),
  };
}

function addCounts(all: readonly Counts[]): Counts {
  const total = new Map<string, number>();
  for (const counts of all) {
    for (const [key, count] of Object.entries(counts))
      total.set(key, (total.get(key) ?? 0) + count);
  }
  return Object.fromEntries(total);
}

function mondayBefore(time: Date): string {
  const day = new Date(time);
  day.setDate(day.getDate() - ((day.getDay() + 6) % 7));
  const twoDigits = (value: number) => String(value).padStart(2, "0");
  return `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}`;
}

function timeOfDay(hour: number): string {
  if (hour < 5 || hour >= 21) return "night";
  if (hour < 12) return "morning";
  return hour < 17 ? "afternoon" : "evening";
}
