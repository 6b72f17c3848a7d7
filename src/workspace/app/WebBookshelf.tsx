/*
 * Runs the shelf as a page of its own, with its own store. Mounting restores the session, which
 * moves the store from the waiting screen to the sign-in form or the shelf. Picking a book leaves
 * the page.
 */
import { useEffect, useMemo, useState, useSyncExternalStore } from "react";
import { LoginScreen } from "../../screens/signIn/LoginScreen";
import type { BookRecord } from "../../services/records/bookRecord";
import { AppStore } from "./AppStore";
import { Bookshelf } from "./Bookshelf";
import { bindHandlers } from "./bindHandlers";
import { restoreSession } from "./session";
import { useAuthorPreferences } from "./useAuthorPreferences";
import { useFreshPage } from "./useFreshPage";
import { WaitingScreen } from "./WaitingScreen";

/** The bookshelf of a plain browser. Its books open on the page beside it, which comes back here. */
export function WebBookshelf() {
  const [app] = useState(() => new AppStore());
  const { screen, user, ...state } = useSyncExternalStore(app.subscribe, () => app.state);
  // `onBookSelected` has to follow the spread, or the handler that opens a book in place would
  // win.
  const handlers = useMemo(() => ({ ...bindHandlers(app), onBookSelected: openBookPage }), [app]);
  useEffect(() => void restoreSession(app), [app]);
  useAuthorPreferences({ screen, user });
  useFreshPage();

  if (screen === "loading" || screen === "transitioning") return <WaitingScreen screen={screen} />;
  if (!user) return <LoginScreen onLogin={handlers.onLogin} />;
  return <Bookshelf state={{ ...state, screen }} user={user} handlers={handlers} />;
}

/**
 * Escapes the id, so "What / when?" travels as "What%20%2F%20when%3F". `assign` keeps the shelf in
 * the history for the Back button.
 */
const openBookPage = ({ id }: BookRecord) =>
  window.location.assign(`./?book=${encodeURIComponent(id)}`);
