/*
 * Opens the file path and the book id that were left in the state, as soon as the bookshelf is
 * shown to a signed-in user. Each has its own effect, so one can wait without the other.
 */
import { useEffect } from "react";
import type { AppState, AppStore } from "./AppStore";
import { handleDeepLinkBook } from "./bookLinks";
import { handleOpenWithPath } from "./localDocx";

/** Does what was asked for before the author was signed in, once the bookshelf is there. */
export function useWaitingRequests(app: AppStore, state: AppState): void {
  const isReady = state.screen === "bookshelf" && state.user !== undefined;
  const { openWithPending, pendingDeepLinkBookId } = state;
  useEffect(() => {
    if (!isReady || openWithPending === undefined) return;
    // Cleared before the opening starts, so that a later return to the bookshelf doesn't open the
    // file again.
    app.set({ openWithPending: undefined });
    handleOpenWithPath(app, openWithPending);
  }, [app, isReady, openWithPending]);
  useEffect(() => {
    if (!isReady || pendingDeepLinkBookId === undefined) return;
    app.set({ pendingDeepLinkBookId: undefined });
    handleDeepLinkBook(app, pendingDeepLinkBookId);
  }, [app, isReady, pendingDeepLinkBookId]);
}
