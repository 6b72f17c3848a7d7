import { useEffect, useState } from "react";
import type { BookRecord } from "../../../services/records/bookRecord";
import { OpenBook } from "../OpenBook";

interface GivenBook {
  book: BookRecord;
  docxBuffer: ArrayBuffer;
  isRecovered: boolean;
  openingMessage?: string;
  onBookUpdated: (book: BookRecord) => void;
}

/** The book on the screen. A newer record of the same book changes nothing here. */
export function useOpenBook(given: GivenBook): OpenBook {
  const open = (options: Omit<GivenBook, "onBookUpdated">): OpenBook => {
    const opened: OpenBook = new OpenBook({
      ...options,
      onBookUpdated: given.onBookUpdated,
      onReopen: (docxBuffer) => {
        const { book } = opened.getSnapshot();
        setOpenBook(open({ book, docxBuffer, isRecovered: false }));
      },
    });
    return opened;
  };
  const [openBook, setOpenBook] = useState(() => open(given));
  const { id } = given.book;
  const [givenId, setGivenId] = useState(id);
  if (id !== givenId) {
    setGivenId(id);
    // The id may be the one that this screen has handed over.
    if (id !== openBook.outerId) setOpenBook(open(given));
  }

  useEffect(() => {
    openBook.isShown = true;
    return () => {
      openBook.isShown = false;
    };
  }, [openBook]);
  return openBook;
}
