import { useCallback, useEffect, useRef, useState } from "react";
import { getBookStatus } from "../../services/endpoints/analysis";
import { getBooks } from "../../services/endpoints/books";
import type { BookStatus } from "../../services/records/analysisStatus";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserEmail } from "../../services/records/userProfile";
import { turnsUnderWay } from "../../services/request/manuscriptTurns";
import { failureText } from "../failureText";
import { isDocxBook } from "./bookFacts";

interface Shelf {
  /** Newest first. */
  books: readonly BookRecord[];
  /** By book id, without those that are still asked for; "failed" when the service didn't tell. */
  statuses: ReadonlyMap<string, BookStatus | "failed">;
}

/** The author's books with the state of their analyses. */
export function useShelf(token: string, userEmail: UserEmail) {
  const [shelf, setShelf] = useState<Shelf>({ books: [], statuses: new Map() });
  /** How often the service has told them. */
  const [answers, setAnswers] = useState(0);
  const [isLoading, setIsLoading] = useState(true);
  /** Stands above the books that are known. */
  const [error, setError] = useState<string | null>(null);
  const latestRun = useRef(0);

  /** Never fails: `error` says what went wrong. */
  const load = useCallback(async () => {
    const run = ++latestRun.current;
    const isCurrent = () => run === latestRun.current;
    const uploads = turnsUnderWay();
    setIsLoading(true);
    setError(null);
    try {
      const books = await fetchBooks(token, userEmail);
      if (isCurrent()) {
        setShelf(({ statuses }) => ({ books, statuses }));
        setAnswers((count) => count + 1);
        // Hundreds of books don't wait for a request for each.
        fetchStatuses(books, token, userEmail).then((statuses) => {
          if (isCurrent()) setShelf((shelf) => ({ ...shelf, statuses }));
        });
      }
    } catch (failure) {
      if (isCurrent()) setError(failureText(failure, "Failed to load bookshelf."));
    }
    if (!isCurrent()) return;
    setIsLoading(false);
    // The last edits of the book that was just left may come too late for the list.
    uploads?.then(async () => {
      if (!isCurrent()) return;
      const books = await fetchBooks(token, userEmail).catch(() => null);
      if (books && isCurrent()) setShelf(({ statuses }) => ({ books, statuses }));
    });
  }, [token, userEmail]);

  useEffect(() => {
    load();
    return () => {
      latestRun.current += 1;
    };
  }, [load]);
  return { ...shelf, answers, isLoading, error, load };
}

/** Never fails as a whole. */
async function fetchStatuses(
  books: readonly BookRecord[],
  token: string,
  userEmail: UserEmail,
): Promise<Shelf["statuses"]> {
  const statuses = await Promise.all(
    books.map(async ({ id }): Promise<[string, BookStatus | "failed"]> => {
      const status = await getBookStatus(id, token, userEmail).catch(() => "failed" as const);
      return [id, status];
    }),
  );
  return new Map(statuses);
}

async function fetchBooks(token: string, userEmail: UserEmail): Promise<BookRecord[]> {
  const books = await getBooks(token, userEmail, true);
  return books
    .filter(isDocxBook)
    .toSorted((one, other) => (other.createdAt ?? 0) - (one.createdAt ?? 0));
}
