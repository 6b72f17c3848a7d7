// The one way from the page to the desktop shell. Page and shell share nothing but this file.

/** Bytes that the page hands over; they travel as a copy. */
export type Bytes = ArrayBuffer | Uint8Array;

export interface OpenedFile {
  buffer: Uint8Array<ArrayBuffer>;
  /** Without its folder, with its ending. */
  name: string;
}

/** `path` is the file written, or null when nothing was. */
export type SaveToPathResult = { saved: true; path: string } | { saved: false; path: null };

export interface AppSettings {
  loggingEnabled: boolean;
  /** Folder of the daily log files; null before the author has chosen one. */
  logsFolder: string | null;
  /** "en-US" or "en-GB". */
  language: string;
  spellCheckPaused: boolean;
  /** The file that each document was last saved to, by document key. */
  savePaths: Record<string, string>;
}

export interface LoginEvent {
  /** Milliseconds since 1970. */
  timestamp: number;
  email: string;
}

export type MenuCommand = "open" | "save" | "saveAs" | "logOut" | "pageSetup";

export type ParitySaveResult =
  { ok: true; path: string; bytes: number } | { ok: false; error: string };

/** Ends the subscription that answered it, and no other. */
export type Unsubscribe = () => void;

export interface DesktopBridge {
  /** Null when the author chose nothing. Fails when the chosen file can't be read. */
  openFile(): Promise<OpenedFile | null>;
  saveFile(bytes: Bytes, defaultName: string): Promise<boolean>;
  /** Writes where the document was saved before, and asks the first time or with `saveAs`. */
  saveFileToPath(
    bytes: Bytes,
    documentKey: string,
    defaultName: string,
    saveAs: boolean,
  ): Promise<SaveToPathResult>;
  saveFileGeneric(bytes: Bytes, defaultName: string): Promise<boolean>;
  readFilePath(path: string): Promise<OpenedFile | null>;

  getToken(): Promise<string | null>;
  setToken(token: string): Promise<void>;
  clearToken(): Promise<void>;

  /** Answers all sign-ins, the newest first, as `getLoginEvents` does. */
  recordLogin(email: string): Promise<LoginEvent[]>;
  getLoginEvents(): Promise<LoginEvent[]>;

  onMenuEvent(command: MenuCommand, listener: () => void): Unsubscribe;
  /** A DOCX that the system asks us to open, by its path. */
  onOpenWithFile(listener: (path: string) => void): Unsubscribe;
  onQuilldeskUrl(listener: (link: string) => void): Unsubscribe;

  writeLog(line: string): Promise<void>;
  getLoggingState(): Promise<AppSettings>;
  onLoggingChanged(listener: (enabled: boolean) => void): Unsubscribe;

  /** The author chose a language in the menu. */
  onLanguageChanged(listener: (language: string) => void): Unsubscribe;
  updateLanguage(language: string): Promise<void>;

  getSpellCheckPaused(): Promise<boolean>;
  setSpellCheckPaused(paused: boolean): Promise<void>;
  onSpellCheckPausedChanged(listener: (paused: boolean) => void): Unsubscribe;

  // The page engine's answers come from outside: the page checks them before it uses them.
  runPagewrightBridge(request: unknown): Promise<unknown>;
  runPagewrightSidecar(request: unknown): Promise<unknown>;
  runPagewrightAddon(request: unknown): Promise<unknown>;

  /** Fails unless the application was started for parity checks. */
  paritySaveAs(bytes: Bytes, path: string): Promise<ParitySaveResult>;
}

declare global {
  interface Window {
    /** Missing in a plain browser. A caller has a fallback for each operation that is not there. */
    DesktopBridge?: Partial<DesktopBridge>;
    QUILLDESK_PARITY_MODE?: boolean;
    /** The address of the manuscript service that the shell runs, without a slash at the end. */
    QUILLDESK_SERVICE_URL?: string;
  }
}
