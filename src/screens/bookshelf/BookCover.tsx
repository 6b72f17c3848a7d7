import "./BookCover.css";
import { type CSSProperties, memo } from "react";
import { COVER_PATTERNS } from "./coverPatterns";

const CLOTH_COUNT = 7;

/** Decoration: a title always picks the same cloth and the same print. */
export const BookCover = memo(function BookCover({ title }: { title: string }) {
  const number = numberOf(title);
  const cloth = (number % CLOTH_COUNT) + 1;
  const pattern = COVER_PATTERNS[Math.floor(number / CLOTH_COUNT) % COVER_PATTERNS.length]!;
  const colors = {
    "--cloth": `var(--doc-cloth-${cloth})`,
    "--print": `var(--doc-print-${cloth})`,
  } as CSSProperties;
  return (
    <span className="book-cover" style={colors} aria-hidden="true">
      <svg viewBox="0 0 58 87" width="58" height="87" aria-hidden="true">
        <path d={pattern.lines} />
        {pattern.filled && <path d={pattern.filled} className="book-cover__filled" />}
      </svg>
      <span>{title}</span>
    </span>
  );
});

/** Any start would do; with this one the covers of most small shelves differ. */
const HASH_START = 28;

function numberOf(title: string): number {
  let number = HASH_START;
  for (let index = 0; index < title.length; index += 1) {
    number = (Math.imul(number, 33) + title.charCodeAt(index)) >>> 0;
  }
  // The last letters alone would decide over the cloth.
  return (number ^ (number >>> 15)) >>> 0;
}
