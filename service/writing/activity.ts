import { randomUUID } from "node:crypto";
import type { ActivityEvent } from "../../src/services/records/activityEvent";
import type { BookRecord } from "../../src/services/records/bookRecord";
import type { Author } from "../store/Author";

// Nobody reads further back.
const KEPT_EVENTS = 200;

/** Tells of something that has been done: it stays done where no room is left to tell of it. */
export const recordActivity = (author: Author, event: Omit<ActivityEvent, "id" | "timestamp">) =>
  author
    .update<ActivityEvent[]>("activity", (earlier = []) =>
      [{ id: randomUUID(), timestamp: Date.now(), ...event }, ...earlier].slice(0, KEPT_EVENTS),
    )
    .catch((error) => console.error("[service] The activity could not be recorded:", error));

export function recordNewVersion(
  author: Author,
  before: BookRecord,
  after: BookRecord,
  versionNotes?: string,
) {
  const words = (book: BookRecord) => book.versionMetrics?.wordCount ?? 0;
  return recordActivity(author, {
    type: "version",
    bookTitle: after.title,
    wordCountDelta: words(after) - words(before),
    ...(versionNotes && { versionNotes }),
  });
}
