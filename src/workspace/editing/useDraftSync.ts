import { useEffect } from "react";
import type { DraftSyncContext } from "../draftSync/BookDraft";
import { initDraftSync, notifyEdited } from "../draftSync/draftSync";
import type { OpenBook } from "./OpenBook";
import { type AuthorSession, useOpenBookState } from "./screenParts";

/** Brings what is written in the open book to the service. */
export function useDraftSync(openBook: OpenBook, { token, userEmail }: AuthorSession): void {
  const { id: bookId } = useOpenBookState(openBook).book;
  useEffect(() => {
    const end = bindDraftSync(openBook, { bookId, token, userEmail });
    const stopListening = openBook.onEdit(notifyEdited);
    return () => {
      stopListening();
      end();
    };
  }, [openBook, bookId, token, userEmail]);
}

/** Answers the function that ends it. */
export function bindDraftSync(
  openBook: OpenBook,
  context: Pick<DraftSyncContext, "bookId" | "token" | "userEmail">,
): () => void {
  const end = initDraftSync({
    ...context,
    isRecovered: openBook.isRecovered,
    hasUnreportedEdits: openBook.hasUnreportedEdits,
    readText: openBook.readShown,
    findOpened: openBook.findOpened,
    serialize: () => openBook.writeDocx(),
  });
  // A new version may have got another id: what was written since is not in it.
  if (openBook.getSnapshot().isDirty && !openBook.isRecovered) notifyEdited();
  return end;
}
