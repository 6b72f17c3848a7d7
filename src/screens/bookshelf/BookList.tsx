import type { BookStatus } from "../../services/records/analysisStatus";
import type { BookRecord } from "../../services/records/bookRecord";
import { BookRow } from "./BookRow";

interface BookListProps {
  books: readonly BookRecord[];
  statuses: ReadonlyMap<string, BookStatus | "failed">;
  openingId: string | null;
  onOpen: (book: BookRecord) => void;
}

export const BookList = ({ books, statuses, openingId, onOpen }: BookListProps) => (
  <>
    <p className="bookshelf__count">
      {books.length} {books.length === 1 ? "manuscript" : "manuscripts"}
    </p>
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
      <tbody>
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
