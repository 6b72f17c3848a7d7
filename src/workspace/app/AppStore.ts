import { Listeners } from "../../model/Listeners";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserProfile } from "../../services/records/userProfile";

export interface AppState {
  screen: "loading" | "login" | "transitioning" | "bookshelf" | "editor";
  /** Empty while nobody is signed in. */
  token: string;
  user?: UserProfile;
  /** The open book, with its file. */
  selectedBook?: BookRecord;
  docxBuffer?: ArrayBuffer;
  /** The bytes are a safety copy: the service has an older text. */
  isRecovered: boolean;
  /** What the top bar says at first. */
  openingMessage?: string;
  showSettings: boolean;
  /** A plain browser is on its way to the web bookshelf, and the last edits to the service. */
  isLeaving: boolean;

  /** The path of a DOCX that waits for a session. */
  openWithPending?: string;
  openWithUploading: boolean;
  openWithError?: string;
  /** The book of a link that waits for a session. */
  pendingDeepLinkBookId?: string;
  deepLinkOpening: boolean;
  deepLinkError?: string;
}

export const SIGNED_OUT: AppState = {
  screen: "login",
  token: "",
  user: undefined,
  selectedBook: undefined,
  docxBuffer: undefined,
  isRecovered: false,
  openingMessage: undefined,
  showSettings: false,
  isLeaving: false,
  openWithPending: undefined,
  openWithUploading: false,
  openWithError: undefined,
  pendingDeepLinkBookId: undefined,
  deepLinkOpening: false,
  deepLinkError: undefined,
};

/** What the whole page is about. Kept outside of React, so that whatever runs later reads what is true then. */
export class AppStore {
  state: AppState = { ...SIGNED_OUT, screen: "loading" };
  readonly #listeners = new Listeners();

  set(changes: Partial<AppState>) {
    this.state = { ...this.state, ...changes };
    this.#listeners.tell();
  }

  subscribe = this.#listeners.add;

  /** Answers whether the session is still the one that it is now. */
  rememberSession(): () => boolean {
    const { token } = this.state;
    return () => token !== "" && this.state.token === token;
  }
}
