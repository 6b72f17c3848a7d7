/*
 * Shows one event as a list item: a tag for new or edited, the book's title, and a line of
 * details.
 */
import type { ActivityEvent } from "../../services/records/activityEvent";
import { relTime } from "../relTime";

export function ActivityItem({ event }: { event: ActivityEvent }) {
  const { type, bookTitle, timestamp, wordCountDelta, versionNotes } = event;
  const isNew = type === "created";
  // Missing details are filtered out below. A delta of 0 stays, because it has become the text "0
  // words".
  const details = [
    relTime(timestamp),
    wordCountDelta !== undefined && wordDelta(wordCountDelta),
    versionNotes,
  ];
  return (
    <li>
      <b className={isNew ? "is-new" : undefined}>{isNew ? "New" : "Edit"}</b>
      <span title={bookTitle}>{bookTitle}</span>
      <small>{details.filter(Boolean).join(" · ")}</small>
    </li>
  );
}

/** Words gained or lost. */
export function wordDelta(delta: number): string {
  const amount = delta >= 1000 ? `${Math.round(delta / 1000)}k` : delta;
  // Only a gain needs its sign added, as a negative number brings its own: 1500 gives "+2k words",
  // -20 gives "-20 words".
  return `${delta > 0 ? "+" : ""}${amount} words`;
}
