/*
 * Puts the bookshelf together from three hooks: useShelf for the books and their statuses,
 * useBookOpening for opening one and useNewBook for making one. The component itself decides which
 * of their states is seen, and passes the errors of each to a notice above the list. Making a book
 * needs both the shelf and beginOpening, so useNewBook is called last. The panels below learn of a
 * reload through the count of the shelf's answers.
 */
import "./BookshelfScreen.css";
import { useState } from "react";
import type { Account, UserProfile } from "../../services/records/userProfile";
import { RuledPaper } from "../../ui/RuledPaper";
import { Dashboard } from "../dashboard/Dashboard";
import { CreateBookModal } from "../newBook/CreateBookModal";
import { UploadManuscriptModal } from "../newBook/UploadManuscriptModal";
import { webHostName } from "../webHostName";
import { BookList } from "./BookList";
import { OpeningNotices, type OpeningNoticesProps } from "./OpeningNotices";
import { ShelfHeader } from "./ShelfHeader";
import { ShelfNotice } from "./ShelfNotice";
import { type OnBookSelected, useBookOpening } from "./useBookOpening";
import { useNewBook } from "./useNewBook";
import { useShelf } from "./useShelf";

interface BookshelfScreenProps extends OpeningNoticesProps, Account {
  user: UserProfile;
  /** Gets the whole record, its file and the file's bytes. */
  onBookSelected: OnBookSelected;
  onLogout: () => void;
  onOpenSettings: () => void;
}

/** The author's books, and how the writing goes. */
export function BookshelfScreen(props: BookshelfScreenProps) {
  const { token, userEmail, user, onBookSelected, onLogout, onOpenSettings } = props;
  // Hiding the panels unmounts Dashboard, so whatever state it holds starts anew when they are
  // shown again.
  const [hasPanels, setHasPanels] = useState(true);
  const shelf = useShelf(token, userEmail);
  const opening = useBookOpening(token, userEmail, onBookSelected);
  const { beginOpening } = opening;
  const newBook = useNewBook({ token, userEmail, shelf, beginOpening, onBookSelected });
  const { dialog, isCreating } = newBook;
  // Before the first answer an empty list means that nothing is known yet, and after it that there
  // are no books. So the loading sheet belongs to the first load, and a later refresh does not
  // bring it back.
  const isKnown = shelf.answers > 0;
  // Serves the header and the shelf's own notice. The errors of opening and making a book are
  // cleared first, or they would stay beside the reloaded shelf.
  const refresh = () => {
    opening.clearError();
    newBook.clearFailure();
    shelf.load();
  };

  // The loading sheet, the empty sheet and the list exclude one another, and isCreating puts the
  // first in place of the others. If the first load fails, none of them is drawn and the notice
  // stands alone. The first answer is no refresh for Dashboard: 1 answer gives 0 and 3 give 2,
  // while Math.max keeps 0 answers from giving -1. Each dialog is mounted only while it is open,
  // so its fields start afresh.
  return (
    <div className="bookshelf">
      <ShelfHeader
        user={user}
        isLoading={shelf.isLoading || isCreating}
        hasPanels={hasPanels}
        onUpload={newBook.pickFile}
        onNew={newBook.openDialog}
        onRefresh={refresh}
        onTogglePanels={() => setHasPanels(!hasPanels)}
        onOpenSettings={onOpenSettings}
        onLogout={onLogout}
      />
      <main>
        <div className="bookshelf__notices">
          <OpeningNotices {...props} />
          {shelf.error && (
            <ShelfNotice actionLabel="Try again" onAction={refresh}>
              {shelf.error}
            </ShelfNotice>
          )}
          {newBook.failure && (
            <ShelfNotice actionLabel="Try again" onAction={newBook.failure.tryAgain}>
              {newBook.failure.message}
            </ShelfNotice>
          )}
          {opening.error && <ShelfNotice>{opening.error}</ShelfNotice>}
        </div>
        {(isCreating || (!isKnown && shelf.isLoading)) && (
          <RuledPaper isLoading>Loading your bookshelf…</RuledPaper>
        )}
        {!isCreating && isKnown && shelf.books.length === 0 && (
          <RuledPaper className="bookshelf__empty">
            <b>No DOCX manuscripts found.</b>
            <br />
            Upload a DOCX manuscript at {webHostName()} first.
          </RuledPaper>
        )}
        {!isCreating && shelf.books.length > 0 && (
          <BookList
            books={shelf.books}
            statuses={shelf.statuses}
            openingId={opening.openingId}
            onOpen={opening.open}
          />
        )}
      </main>
      {hasPanels && (
        <Dashboard
          token={token}
          userEmail={userEmail}
          books={shelf.books}
          hasService={isKnown || !shelf.error}
          refreshes={Math.max(0, shelf.answers - 1)}
        />
      )}
      {dialog?.type === "create" && (
        <CreateBookModal
          onClose={newBook.closeDialog}
          onCreate={(title, tags, manuscript) => newBook.create({ title, tags, manuscript })}
        />
      )}
      {dialog?.type === "upload" && (
        <UploadManuscriptModal
          file={dialog.file}
          onClose={newBook.closeDialog}
          onUpload={(title, tags) => newBook.create({ title, tags, manuscript: dialog.file })}
        />
      )}
    </div>
  );
}
