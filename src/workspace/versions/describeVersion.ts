import type { BookRecord } from "../../services/records/bookRecord";
import type { BookVersionEntry } from "../../services/records/bookVersionEntry";

const KB = 1024;
const MB = KB * KB;

// A Map, since the keys come from the service: an object would also answer to "constructor".
const SOURCE_BADGE = new Map([
  ["manual", "Snapshot"],
  ["pre-replace", "Auto (pre-update)"],
  ["import", "Import"],
]);

const TO_THE_MINUTE = {
  year: "numeric",
  month: "numeric",
  day: "numeric",
  hour: "numeric",
  minute: "2-digit",
} as const;

/** The line below its name. */
export function describeVersion({ createdAt, size, wordCount, source }: BookVersionEntry): string {
  return [
    createdAt !== undefined && new Date(createdAt).toLocaleString(undefined, TO_THE_MINUTE),
    formatBytes(size),
    wordCount && `${wordCount.toLocaleString()} words`,
    source && (SOURCE_BADGE.get(source) ?? source),
  ]
    .filter(Boolean)
    .join(" · ");
}

/** Such as "412 KB" or "2.0 MB"; empty for nothing. */
export function formatBytes(size?: number): string {
  if (!size) return "";
  return size < MB ? `${Math.round(size / KB)} KB` : `${(size / MB).toFixed(1)} MB`;
}

/** How the author finds a version that was just published. */
export function namePublished({ version, versionLabel }: BookRecord) {
  const number = `Version ${version}`;
  return { name: versionLabel || number, number };
}
