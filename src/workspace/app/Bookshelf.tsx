/*
 * Lays the application's state and handlers out as the props of the shelf screen. The preferences
 * are mounted only while `showSettings` is set, so what they hold in React state is gone once they
 * close. It keeps no state itself: a click goes to a handler, which changes the store, and the new
 * state comes back in through `state`.
 */
import { BookshelfScreen } from "../../screens/bookshelf/BookshelfScreen";
import type { UserProfile } from "../../services/records/userProfile";
import { SettingsModal } from "../preferences/SettingsModal";
import type { AppState } from "./AppStore";
import type { AppHandlers } from "./bindHandlers";

interface BookshelfProps {
  state: AppState;
  user: UserProfile;
  /**
   * The page with only a shelf passes its own `onBookSelected`, so a pick need not open the book
   * in place.
   */
  handlers: AppHandlers;
}

/** The bookshelf, with the preferences over it while they are open. */
export const Bookshelf = ({ state, user, handlers }: BookshelfProps) => (
  <>
    <BookshelfScreen
      token={state.token}
      userEmail={user.email ?? ""}
      user={user}
      onBookSelected={handlers.onBookSelected}
      onLogout={handlers.onLogout}
      onOpenSettings={handlers.onOpenSettings}
      openWithUploading={state.openWithUploading}
      openWithError={state.openWithError}
      onDismissOpenWithError={handlers.onDismissOpenWithError}
      deepLinkOpening={state.deepLinkOpening}
      deepLinkError={state.deepLinkError}
      onDismissDeepLinkError={handlers.onDismissDeepLinkError}
    />
    {state.showSettings && (
      <SettingsModal
        user={user}
        onClose={handlers.onCloseSettings}
        onSave={handlers.onSaveSettings}
      />
    )}
  </>
);
