import { useSyncExternalStore } from "react";
import type { Account, UserProfile } from "../../services/records/userProfile";
import type { OpenBook } from "./OpenBook";

/** Who is writing. */
export interface AuthorSession extends Account {
  user: UserProfile;
  /** Fetches the profile anew. `extra` holds what the caller knows better than the service. */
  onUserRefresh: (extra?: Partial<UserProfile>) => void;
}

/** What every part of the editing screen is given. Both stay the same objects until they change. */
export interface ScreenPartProps {
  openBook: OpenBook;
  session: AuthorSession;
}

/** A dialog is there while it is open. */
export interface ScreenDialogProps extends ScreenPartProps {
  onClose: () => void;
}

/** What the top bar and the menu open. */
export type ScreenDialogName = "preferences" | "pageSetup" | "versions" | "goals" | "feedback";

/** The state of the open book, for parts that are drawn again with it. */
export const useOpenBookState = (openBook: OpenBook) =>
  useSyncExternalStore(openBook.subscribe, openBook.getSnapshot);
