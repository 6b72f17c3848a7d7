/*
 * Leads from a click to a new book in the editor. `pickFile` or `openDialog` sets the dialog, and
 * `create` then sends the book, reloads the shelf and hands the book over. A failure is kept with
 * its message and, where repeating is possible, a function that tries again.
 */
import { useState } from "react";
import { getManuscriptFile } from "../../services/endpoints/manuscripts";
import type { Account } from "../../services/records/userProfile";
import { failureText, namedFailureText } from "../failureText";
import { makePickedFile, TXT_MIME } from "../newBook/manuscriptFile";
import { createNewBook, type NewBook } from "./createNewBook";
import type { OnBookSelected, useBookOpening } from "./useBookOpening";
import type { useShelf } from "./useShelf";

interface NewBookOptions extends Account {
  shelf: ReturnType<typeof useShelf>;
  beginOpening: ReturnType<typeof useBookOpening>["beginOpening"];
  onBookSelected: OnBookSelected;
}

interface Failure {
  message: string;
  /** Not for a book that is on the shelf already. */
  tryAgain?: () => void;
}

type Dialog = { type: "create" } | { type: "upload"; file: File };

/** The ways to a new book: its dialogs, the upload, and the editor that opens with it. */
export function useNewBook(options: NewBookOptions) {
  const { token, userEmail, shelf, beginOpening, onBookSelected } = options;
  const [dialog, setDialog] = useState<Dialog | null>(null);
  const [isCreating, setIsCreating] = useState(false);
  const [failure, setFailure] = useState<Failure | null>(null);

  const pickFile = async () => {
    setFailure(null);
    const { openFile } = window.DesktopBridge ?? {};
    // Where the desktop bridge or its `openFile` is missing, the create dialog takes the place of
    // the file picker.
    if (!openFile) return setDialog({ type: "create" });
    try {
      const picked = await openFile();
      // Without a picked file nothing changes and no failure is shown.
      if (picked) setDialog({ type: "upload", file: makePickedFile(picked.buffer, picked.name) });
    } catch (error) {
      const message = failureText(error, "Failed to open file picker.");
      setFailure({ message, tryAgain: pickFile });
    }
  };

  const create = async (newBook: NewBook) => {
    setDialog(null);
    setFailure(null);
    setIsCreating(true); // until its editor takes the place of the shelf
    // There is no id yet, hence null. The call still takes a new number, so a book that is being
    // opened no longer takes over the screen.
    const isStillWished = beginOpening(null);
    let tryAgain: Failure["tryAgain"] = () => create(newBook);
    try {
      const { book, sent } = await createNewBook(newBook, token, userEmail);
      // From here on the book exists on the service. Trying again would make a second one, so
      // failures of the steps below offer no retry.
      tryAgain = undefined;
      // `load` handles its own failures, so a shelf that can't be refreshed doesn't keep the new
      // book from opening.
      await shelf.load();
      // Of a plain text the service has made a DOCX.
      const isText = sent.type === TXT_MIME;
      // Any other file is opened just as it was sent, which saves a download.
      const file = isText ? await getManuscriptFile(book.id, token, userEmail) : sent;
      const bytes = await file.arrayBuffer();
      if (isStillWished()) onBookSelected({ ...book, file, isHydrated: true }, bytes);
    } catch (error) {
      const message = namedFailureText(newBook.title, error, "Failed to create book.");
      setFailure({ message, tryAgain });
      setIsCreating(false);
    }
  };
  return {
    dialog,
    isCreating,
    failure,
    clearFailure: () => setFailure(null),
    pickFile,
    create,
    openDialog: () => setDialog({ type: "create" }),
    closeDialog: () => setDialog(null),
  };
}
