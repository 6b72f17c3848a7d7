/*
 * Opens a book and lets a later request replace an earlier one. A counter in a ref numbers the
 * wishes, and `beginOpening` returns a check that holds as long as its number is the latest.
 * Making a new book goes through the same `beginOpening`, so it and `open` supersede each other.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserEmail } from "../../services/records/userProfile";
import { namedFailureText } from "../failureText";
import { fetchBook } from "./fetchBook";

export type OnBookSelected = (book: BookRecord, bytes: ArrayBuffer) => void;

/** Opens books of the shelf. Whatever the author asks for, only the last of it is handed over. */
export function useBookOpening(
  token: string,
  userEmail: UserEmail,
  onBookSelected: OnBookSelected,
) {
  const [openingId, setOpeningId] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const latestWish = useRef(0);
  useEffect(
    () => () => {
      // After unmounting, the outstanding checks fail, so a late answer neither hands over a book
      // nor sets state.
      latestWish.current += 1;
    },
    [],
  );

  /** Answers whether the author has wished for nothing else since. */
  const beginOpening = useCallback((bookId: string | null) => {
    // If book A takes number 1 and book B then takes 2, A's check compares 1 with 2 and its answer
    // is dropped, whichever arrives first.
    const wish = ++latestWish.current;
    setOpeningId(bookId);
    setError(null);
    return () => wish === latestWish.current;
  }, []);

  const open = useCallback(
    async ({ id, title = "" }: BookRecord) => {
      const isStillWished = beginOpening(id);
      try {
        const { book, bytes } = await fetchBook(id, token, userEmail);
        if (isStillWished()) onBookSelected(book, bytes);
      } catch (failure) {
        if (!isStillWished()) return;
        setError(namedFailureText(title, failure, "Failed to open manuscript."));
        // Reset only on failure: after a success `openingId` stays set while the book is handed
        // over.
        setOpeningId(null);
      }
    },
    [token, userEmail, onBookSelected, beginOpening],
  );
  const clearError = () => setError(null);
  return { openingId, error, clearError, open, beginOpening };
}
