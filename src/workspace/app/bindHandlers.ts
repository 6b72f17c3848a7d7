/*
 * Ties the functions that change the application to one store, so that screens can call them
 * without knowing it. Small changes go straight to `app.set`; the rest is left to the functions
 * for books and for the session.
 */
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserProfile } from "../../services/records/userProfile";
import type { UserSettingsUpdate } from "../../services/records/userSettings";
import type { AppStore } from "./AppStore";
import { handleBackToBookshelf, handleBookSelected, handleBookUpdated } from "./openBook";
import { handleLogin, handleLogout, handleSaveSettings, handleUserRefresh } from "./session";

/**
 * Taken from the function itself, so a handler added below is in the type at once.
 */
export type AppHandlers = ReturnType<typeof bindHandlers>;

/** What the screens may ask of the application. */
export const bindHandlers = (app: AppStore) => ({
  onLogin: (token: string, profile: UserProfile) => handleLogin(app, token, profile),
  onLogout: () => handleLogout(app),
  onUserRefresh: (extra?: Partial<UserProfile>) => handleUserRefresh(app, extra),
  onOpenSettings: () => app.set({ showSettings: true }),
  onCloseSettings: () => app.set({ showSettings: false }),
  onSaveSettings: (settings: UserSettingsUpdate) => handleSaveSettings(app, settings),
  // Drops the result, so the calling screen can neither wait for the opening nor see it fail.
  onBookSelected: (book: BookRecord, bytes: ArrayBuffer): void =>
    void handleBookSelected(app, book, bytes),
  onBookUpdated: (book: BookRecord) => handleBookUpdated(app, book),
  onBackToBookshelf: () => handleBackToBookshelf(app),
  // `set` merges its changes, so the message goes away only if it is named here as undefined.
  onDismissOpenWithError: () => app.set({ openWithError: undefined }),
  onDismissDeepLinkError: () => app.set({ deepLinkError: undefined }),
});
