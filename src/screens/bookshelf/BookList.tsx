/*
 * Shows the books as a table in the order given, and picks each row's status out of the shared
 * map. The rows thus get plain values of their own, and a new map alone does not make the memoized
 * BookRow draw again.
 */
import { useEffect, useRef } from "react";
import { countOf } from "../../model/countOf";
import type { BookStatus } from "../../services/records/analysisStatus";
import type { BookRecord } from "../../services/records/bookRecord";
import { BookRow } from "./BookRow";
import { lastEditedAt } from "./bookFacts";

interface BookListProps {
  books: readonly BookRecord[];
  /**
   * A book without an entry has no answer yet. "failed" is split off below, so that BookRow gets
   * either a real status or the flag.
   */
  statuses: ReadonlyMap<string, BookStatus | "failed">;
  openingId: string | null;
  onOpen: (book: BookRecord) => void;
}

export function BookList({ books, statuses, openingId, onOpen }: BookListProps) {
  const rows = useRef<HTMLTableSectionElement>(null);
  // Enter opens the book that the author is writing, unless she has begun something else.
  // biome-ignore lint/correctness/useExhaustiveDependencies: when the list appears.
  useEffect(() => {
    if (document.activeElement !== document.body) return;
    // A book without an edit time counts as 0, and of equal times the first wins: 5, 0 and 9 give
    // index 2. With no books Math.max gives -Infinity and indexOf -1, so no row is found and
    // nothing gets the focus.
    const times = books.map((book) => lastEditedAt(book) ?? 0);
    const latest = times.indexOf(Math.max(...times));
    // Relies on the rows standing in the order of books, and on Open being the first button in a
    // row.
    rows.current?.rows[latest]?.querySelector("button")?.focus();
  }, []);
  return (
    <>
      <p className="bookshelf__count">{countOf(books.length, "manuscript")}</p>
      <table>
        <thead>
          <tr>
            <th scope="col">Title</th>
            <th scope="col">Added</th>
            <th scope="col">Edited</th>
            <th scope="col">Words</th>
            <th scope="col">Analysis</th>
            <td />
          </tr>
        </thead>
        <tbody ref={rows}>
          {books.map((book) => {
            const status = statuses.get(book.id);
            return (
              <BookRow
                key={book.id}
                book={book}
                status={status === "failed" ? undefined : status}
                hasStatusFailed={status === "failed"}
                isOpening={book.id === openingId}
                onOpen={onOpen}
              />
            );
          })}
        </tbody>
      </table>
    </>
  );
}
