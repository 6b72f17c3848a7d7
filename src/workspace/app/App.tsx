/*
 * Picks the one screen that the page shows, from the state of a single `AppStore`. Hooks connect
 * that store to the shell, to waiting files and links and to the author's preferences; handlers
 * write changes into it, and each change renders again. The checks run from the least to the most
 * that must be known: waiting, signing in, the shelf, and last the editor, which needs a user, a
 * book and its bytes.
 */
import "./App.css";
import { useEffect, useMemo, useState, useSyncExternalStore } from "react";
import { prepareReading } from "../../editor/widget/loading/readDocx";
import { LoginScreen } from "../../screens/signIn/LoginScreen";
import { cacheService } from "../../services/cache/cacheService";
import { Notice } from "../../ui/Notice";
import { usePaneKeys } from "../../ui/usePaneKeys";
import { ManuscriptViewerLite } from "../editing/screen/ManuscriptViewerLite";
import { AppStore } from "./AppStore";
import { Bookshelf } from "./Bookshelf";
import { bindHandlers } from "./bindHandlers";
import { DeepLinkErrorBanner, ErrorBanner } from "./ErrorBanner";
import { isDesktopApp } from "./isDesktopApp";
import { useAuthorPreferences } from "./useAuthorPreferences";
import { useFreshPage } from "./useFreshPage";
import { useShell } from "./useShell";
import { useWaitingRequests } from "./useWaitingRequests";
import { WaitingScreen } from "./WaitingScreen";
import { WebPassage } from "./WebPassage";
import { PreparingOverlay, ReturningOverlay } from "./webOverlays";

/** The whole page: who is signed in, which book is open, and the screen for it. */
export function App() {
  // The function form builds one store for the life of the component. A bare `new AppStore()`
  // would make another at each render and throw it away.
  const [app] = useState(() => new AppStore());
  // `set` replaces the state object, and that new reference is what triggers a render. Changing a
  // field in place would show nothing.
  const state = useSyncExternalStore(app.subscribe, () => app.state);
  // The store stays the same, so the handlers do too, and effects that depend on one of them don't
  // run again at each render.
  const handlers = useMemo(() => bindHandlers(app), [app]);
  useShell(app, Boolean(state.token));
  useFreshPage();
  useWaitingRequests(app, state);
  useAuthorPreferences(state);
  usePaneKeys();
  // Whole manuscripts may have expired, and nothing else removes them.
  useEffect(() => void cacheService.cleanup(), []);

  const { screen, token, user, selectedBook, docxBuffer, openWithError, deepLinkError } = state;
  // Runs whenever the shelf comes up, which is before a book has been picked from it.
  useEffect(() => {
    if (screen === "bookshelf") prepareReading();
  }, [screen]);
  if (screen === "loading" || screen === "transitioning") {
    // Compares with undefined, so an empty id would still count as a link.
    const hasLink = state.pendingDeepLinkBookId !== undefined;
    return hasLink && !isDesktopApp() ? <PreparingOverlay /> : <WaitingScreen screen={screen} />;
  }
  if (screen === "login" || !user) return <LoginScreen onLogin={handlers.onLogin} />;
  // An "editor" screen without its book or bytes also ends up here, so the code below can rely on
  // having both.
  if (screen === "bookshelf" || !selectedBook || !docxBuffer) {
    return isDesktopApp() ? (
      <Bookshelf state={state} user={user} handlers={handlers} />
    ) : (
      <WebPassage state={state} />
    );
  }
  return (
    <div className="app-editor">
      {openWithError && (
        <ErrorBanner message={openWithError} onDismiss={handlers.onDismissOpenWithError} />
      )}
      {deepLinkError && (
        <DeepLinkErrorBanner message={deepLinkError} onDismiss={handlers.onDismissDeepLinkError} />
      )}
      {selectedBook.notice && (
        <Notice
          type="warning"
          onDismiss={() => handlers.onBookUpdated({ ...selectedBook, notice: undefined })}
        >
          {selectedBook.notice}
        </Notice>
      )}
      <ManuscriptViewerLite
        book={selectedBook}
        docxBuffer={docxBuffer}
        isRecovered={state.isRecovered}
        openingMessage={state.openingMessage}
        token={token}
        userEmail={user.email ?? ""}
        user={user}
        onLogout={handlers.onLogout}
        onBackToBookshelf={handlers.onBackToBookshelf}
        onBookUpdated={handlers.onBookUpdated}
        onUserRefresh={handlers.onUserRefresh}
      />
      {state.isLeaving && <ReturningOverlay />}
    </div>
  );
}
