import type { BookRecord } from "../../services/records/bookRecord";
import { handOverAnalyses } from "../analysis/AnalysisRun";
import { destroyDraftSync, leaveDraftSync } from "../draftSync/draftSync";
import { recoverText } from "../draftSync/recoverText";
import type { AppStore } from "./AppStore";
import { getVantorelBookshelfUrl } from "./getVantorelBookshelfUrl";
import { isDesktopApp } from "./isDesktopApp";

const NO_BOOK = { selectedBook: undefined, docxBuffer: undefined, isRecovered: false };

/** Shows a book in the editing screen, with the edits that never reached the service if there are any. */
export async function handleBookSelected(
  app: AppStore,
  selectedBook: BookRecord,
  bytes: ArrayBuffer,
): Promise<void> {
  const isSameSession = app.rememberSession();
  const { token, user } = app.state;
  const session = { bookId: selectedBook.id, token, userEmail: user?.email };
  const recovered = await recoverText(session);
  if (!isSameSession()) return;
  void leaveDraftSync();
  app.set({
    selectedBook,
    docxBuffer: recovered.docx ?? bytes,
    isRecovered: recovered.docx !== undefined,
    openingMessage: recovered.message,
    showSettings: false,
    screen: "editor",
  });
}

/** The record may be newer, and its id another, while the book stays the same. */
export function handleBookUpdated(app: AppStore, selectedBook: BookRecord): void {
  if (app.state.selectedBook) app.set({ selectedBook });
}

/** Puts the open book back. The last edits are on their way to the service when this returns. */
export function showBookshelf(app: AppStore): void {
  void leaveDraftSync();
  app.set({ ...NO_BOOK, screen: "bookshelf" });
}

export async function handleBackToBookshelf(app: AppStore): Promise<void> {
  if (isDesktopApp()) return showBookshelf(app);
  // The page goes, and with it an upload that is not through.
  app.set({ isLeaving: true });
  await Promise.all([leaveDraftSync(), handOverAnalyses()]);
  destroyDraftSync();
  window.location.assign(getVantorelBookshelfUrl());
}
