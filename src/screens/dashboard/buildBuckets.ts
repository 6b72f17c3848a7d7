import type { LoginEvent } from "../../services/desktopBridge";
import type { Bar } from "./Bars";

const DAYS = 14;

/** The sign-ins of the last days, the oldest day first and today last. */
export function buildBuckets(events: readonly LoginEvent[]): Bar[] {
  const counts = new Map<string, number>();
  for (const { timestamp } of events) {
    const day = localDateKey(new Date(timestamp));
    counts.set(day, (counts.get(day) ?? 0) + 1);
  }
  return Array.from({ length: DAYS }, (_, index) => {
    const day = new Date();
    day.setDate(day.getDate() - (DAYS - 1 - index));
    return {
      label: `${day.getMonth() + 1}/${day.getDate()}`,
      value: counts.get(localDateKey(day)) ?? 0,
      isNow: index === DAYS - 1,
    };
  });
}

/** As YYYY-MM-DD in the author's calendar. */
const localDateKey = (date: Date) =>
  [date.getFullYear(), pad(date.getMonth() + 1), pad(date.getDate())].join("-");

const pad = (part: number) => String(part).padStart(2, "0");
