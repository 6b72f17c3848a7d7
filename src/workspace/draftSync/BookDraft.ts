import type { DocxBytes } from "../../services/docxFile";
import { createBookSnapshot, saveBookDraft } from "../../services/endpoints/versions";
import { logger } from "../../services/logger";
import type { UserEmail } from "../../services/records/userProfile";
import { isRefusal, ServiceError } from "../../services/request/ServiceError";
import { areCopiesKept, forgetSafetyCopy, keepAgain, keepSafetyCopy } from "./safetyCopies";
import { describeChanges, type ShownText } from "./textChanges";

/** How long the author pauses before the text is uploaded. */
const DEBOUNCE_MS = 20_000;
/** How often the copy on this machine gets what was written since. */
const COPY_INTERVAL_MS = 1000;
/** After the whole text was written for the copy alone: so many times as long as that took. */
const REST_FROM_WRITING = 10;
/** Of so many texts the DOCX is at hand. */
const MOST_WHOLE_TEXTS = 3;
/** After the first, second, third and every later failure in a row. */
const RETRY_DELAYS_MS = [15_000, 45_000, 120_000, 300_000] as const;
const SNAPSHOT_LABEL = "Before recovered edits";

/** The open book and where its text is to be had. */
export interface DraftSyncContext {
  bookId: string;
  token: string;
  userEmail?: UserEmail;
  /**
   * Writes the open document as DOCX. It must read the document before its first wait, since the editor
   * may be gone after it, and never that of another book. Null means that the editor holds none; a
   * document that can't be written is a failure.
   */
  serialize: () => Promise<DocxBytes | null>;
  /** What the editor shows at this moment. Without it, every safety copy is written whole. */
  readText?: () => ShownText | undefined;
  /** What the book was opened with. */
  findOpened?: () => WholeText | undefined;
  /** Whether there are letters that `notifyEdited` has not heard of yet. */
  hasUnreportedEdits?: () => boolean;
  /** The editor shows a safety copy, which the service lacks. */
  isRecovered?: boolean;
}

/** A text as DOCX, and as the editor showed it. */
export interface WholeText {
  docx: DocxBytes;
  shown?: ShownText | undefined;
}

export interface DraftSyncState {
  status: "idle" | "pending" | "syncing" | "synced" | "retry" | "disabled";
  /** Times are milliseconds since 1970. */
  lastSyncedAt: number | null;
  lastError: string | null;
  /** Why the service has not taken the text, in its own words, until it does. */
  reason: string | null;
  /** When the oldest edit was made that the service lacks. */
  pendingSince: number | null;
  /** The latest safety copy failed, on a full disk say. */
  isCopyMissing: boolean;
}

export const IDLE: DraftSyncState = {
  status: "idle",
  lastSyncedAt: null,
  lastError: null,
  reason: null,
  pendingSince: null,
  isCopyMissing: false,
};

/** Brings the text of one open book to the service, and keeps a copy here until it is there. */
export class BookDraft {
  state = IDLE;
  readonly #context: DraftSyncContext;
  readonly #onChange: () => void;

  /** Edits are counted. The service has the first `#stored` of them, the safety copy `#copied`. */
  #edits = 0;
  #stored = 0;
  #copied: number;
  /** The document as it was last written, and whether that is on the disk. */
  #text?: { edits: number; docx: Promise<DocxBytes | null>; copied: Promise<void> };
  /**
   * What a safety copy may begin with; beside it stands what has changed since. The newest comes first. An older
   * one stays where the author could undo so much that it would have to be written anew: meanwhile a crash would
   * bring back what he has undone.
   */
  #wholeTexts: WholeText[] = [];
  /** These times don't go by the clock, which may be set back. */
  #nextWholeAt = 0;
  #nextCopyAt = 0;

  #uploadsUnderWay = 0;
  #latestUpload?: { edits: number; done: Promise<void> };
  #failuresInARow = 0;
  #isSignedOut = false;
  #isEnded = false;
  #snapshot?: Promise<unknown>;
  #uploadTimer?: ReturnType<typeof setTimeout>;
  /** Runs by itself: the editor reports nothing before a pause, which may never come. */
  readonly #copyTimer = setInterval(() => {
    if (!areCopiesKept()) keepAgain().then(this.#noteCopy);
    this.#copyWaitingEdits();
  }, COPY_INTERVAL_MS);

  constructor(context: DraftSyncContext, onChange: () => void) {
    this.#context = context;
    this.#onChange = onChange;
    // The recovered text counts as the first edit.
    this.#copied = context.isRecovered ? 1 : 0;
  }

  get bookId() {
    return this.#context.bookId;
  }

  /** The service has every edit that was reported. */
  get isComplete() {
    return this.#edits === this.#stored;
  }

  /** Something could still be brought to safety: after a sign-out that is only the copy. */
  get hasUnsentText() {
    if (this.#isSignedOut) return !this.isCopied;
    return !this.isComplete || this.#context.hasUnreportedEdits?.() === true;
  }

  /** What the service lacks has been given to the safety copy. */
  get isCopied() {
    const safe = Math.max(this.#stored, this.#copied);
    return this.#edits <= safe && !this.#context.hasUnreportedEdits?.();
  }

  noteEdit() {
    this.#edits += 1;
    if (performance.now() >= this.#nextCopyAt) this.#copyWaitingEdits();
    if (this.#uploadsUnderWay === 0) this.#uploadAfterPause();
  }

  /** Uploads at once what waits for its time. */
  flush() {
    const canUpload = !this.#isSignedOut && this.#uploadsUnderWay === 0;
    if (canUpload && !this.isComplete) this.#uploadQuietly();
  }

  /**
   * Reads the document at once and uploads it, also when nothing has changed. Answers its bytes; fails as
   * the upload does.
   */
  async uploadNow(): Promise<DocxBytes | null> {
    this.#noteUnreportedEdits();
    this.#text = undefined;
    const { docx } = this.#write();
    await this.#upload();
    return docx;
  }

  /**
   * Reads the document at once, for the last time, and uploads what the service lacks. Never fails: what
   * can't be uploaded is in the safety copy when this ends.
   */
  async leave(): Promise<void> {
    this.#copyWaitingEdits(); // a page that is closed right now has no time for more
    if (this.isComplete) return;
    const latest = this.#latestUpload;
    const isOnItsWay = this.#uploadsUnderWay > 0 && latest?.edits === this.#edits;
    try {
      if (isOnItsWay) await latest.done;
      else if (this.#isSignedOut) await this.#write().docx;
      else await this.#upload();
    } catch (error) {
      const context = { bookId: this.bookId, reason: String(error) };
      logger.warn("[draftSync] The last edits stay in the safety copy", context);
    }
    await this.#text?.copied;
  }

  /** To be called right before the document is read elsewhere. The answer is for when the service has it. */
  trackUpload(): () => void {
    this.#copyWaitingEdits();
    const edits = this.#edits;
    return () => {
      this.#noteStored(edits);
      if (!this.isComplete && this.#uploadsUnderWay === 0) this.#uploadAfterPause();
    };
  }

  /** Nothing new begins from here on; an upload under way goes on. */
  end() {
    this.#isEnded = true;
    this.#cancelNextUpload();
    clearInterval(this.#copyTimer);
  }

  #noteUnreportedEdits() {
    if (this.#context.hasUnreportedEdits?.()) this.#edits += 1;
  }

  #uploadAfterPause() {
    if (this.#isSignedOut) return;
    const { status, pendingSince } = this.state;
    if (status !== "pending" || pendingSince === null) {
      this.#set({ status: "pending", pendingSince: pendingSince ?? Date.now() });
    }
    this.#failuresInARow = 0;
    // Where the disk takes no copy, steady typing doesn't put off the upload.
    if (!this.state.isCopyMissing || !this.#uploadTimer) this.#uploadIn(DEBOUNCE_MS);
  }

  #uploadIn(delayMs: number) {
    this.#cancelNextUpload();
    if (!this.#isEnded) this.#uploadTimer = setTimeout(() => this.#uploadQuietly(), delayMs);
  }

  #cancelNextUpload() {
    clearTimeout(this.#uploadTimer);
    this.#uploadTimer = undefined;
  }

  #uploadQuietly() {
    // The state tells the failure.
    this.#upload().catch(() => {});
  }

  #upload(): Promise<void> {
    this.#cancelNextUpload();
    const done = this.#send();
    this.#latestUpload = { edits: this.#edits, done };
    return done;
  }

  async #send(): Promise<void> {
    const edits = this.#edits;
    const { bookId, token, userEmail } = this.#context;
    const { status } = this.state;
    this.#uploadsUnderWay += 1;
    if (!this.#isSignedOut) this.#set({ status: "syncing" });
    try {
      const { docx, copied } = this.#write();
      // The copy comes first: one that a crash leaves behind must not be older than the service's text.
      const sent = Promise.all([copied, this.#keepServiceText()]).then(() => docx);
      // The upload tells its failure, once its turn has come.
      sent.catch(() => {});
      await saveBookDraft(bookId, sent, token, userEmail);
      if (await docx) this.#noteStored(edits);
      else this.#set({ status: this.isComplete || this.#isSignedOut ? status : "pending" });
    } catch (error) {
      // A newer text on its way has a chance of its own.
      if (this.#uploadsUnderWay === 1) this.#noteFailure(error);
      throw error;
    } finally {
      this.#uploadsUnderWay -= 1;
      if (this.#uploadsUnderWay === 0 && this.#edits > edits) this.#uploadAfterPause();
    }
  }

  /** The whole text is written anew only where its changes can't be told in short. */
  #copyWaitingEdits() {
    this.#noteUnreportedEdits();
    if (this.#edits <= Math.max(this.#stored, this.#copied)) return;
    this.#nextCopyAt = performance.now() + COPY_INTERVAL_MS;
    if (!this.#keepChanges() && performance.now() >= this.#nextWholeAt) this.#write();
  }

  /** Null when the changes can't be told. */
  #keepChanges(): Promise<void> | null {
    const now = this.#context.readText?.();
    if (!now) return null;
    for (const whole of [...this.#wholeTexts, this.#context.findOpened?.()]) {
      const changes = whole?.shown && describeChanges(whole.shown, now);
      if (!whole || !changes) continue;
      this.#putFirst(whole, this.#wholeTexts);
      return this.#keep(whole, this.#edits, changes);
    }
    return null;
  }

  async #keep({ docx }: WholeText, edits: number, changes?: string): Promise<void> {
    this.#copied = edits;
    this.#noteCopy(await keepSafetyCopy(this.bookId, { docx, changes }));
  }

  /** Writes the document as it is now. What was written since the last edit serves again. */
  #write() {
    const edits = this.#edits;
    if (this.#text?.edits !== edits) {
      const docx = this.#context.serialize();
      this.#text = { edits, docx, copied: this.#copy(docx, edits) };
    }
    return this.#text;
  }

  async #copy(written: Promise<DocxBytes | null>, edits: number): Promise<void> {
    const shown = this.#context.readText?.();
    const begunAt = performance.now();
    this.#nextWholeAt = Number.POSITIVE_INFINITY;
    const docx = await written.catch((error: unknown) => {
      const reason = String(error);
      logger.warn("[draftSync] The text could not be written", { bookId: this.bookId, reason });
      return null;
    });
    const now = performance.now();
    this.#nextWholeAt = now + REST_FROM_WRITING * (now - begunAt);
    if (!docx) {
      // The next attempt writes anew.
      if (this.#text?.docx === written) this.#text = undefined;
      return;
    }
    const whole = { docx, shown };
    this.#putFirst(whole, this.#wholeTexts.filter(isNeededBeside(whole)));
    this.#noteUnreportedEdits();
    if (this.isComplete) return;
    await (this.#keepChanges() ?? (edits > this.#copied && this.#keep(whole, edits)));
  }

  #putFirst(whole: WholeText, others: readonly WholeText[]) {
    const rest = others.filter((one) => one !== whole);
    this.#wholeTexts = [whole, ...rest].slice(0, MOST_WHOLE_TEXTS);
  }

  #noteCopy = (isKept: boolean) => {
    if (this.state.isCopyMissing === isKept) this.#set({ isCopyMissing: !isKept });
  };

  /** What recovered text is about to replace on the service becomes a version there. */
  async #keepServiceText(): Promise<void> {
    const { bookId, token, userEmail, isRecovered } = this.#context;
    if (!isRecovered) return;
    this.#snapshot ??= createBookSnapshot(bookId, SNAPSHOT_LABEL, token, userEmail);
    try {
      await this.#snapshot;
    } catch (error) {
      this.#snapshot = undefined;
      throw error;
    }
  }

  #noteStored(edits: number) {
    this.#stored = Math.max(this.#stored, edits);
    this.#failuresInARow = 0;
    // Only a copy of this text: an older one that could not be opened stays.
    if (this.#copied > 0 && this.#copied <= this.#stored) void forgetSafetyCopy(this.bookId);
    if (this.isComplete) {
      this.#cancelNextUpload();
      this.#text = undefined;
    }
    if (this.#isSignedOut || this.#uploadsUnderWay > 1) return;
    const lastSyncedAt = Date.now();
    const isFine = { lastError: null, reason: null, pendingSince: null };
    this.#set({ status: "synced", lastSyncedAt, ...isFine });
  }

  #noteFailure(error: unknown) {
    const { message } = error instanceof Error ? error : new Error(String(error));
    const lastError = isRefusal(error) ? `HTTP ${error.status}` : message;
    if (isRefusal(error) && error.status === 401) {
      logger.warn("[draftSync] Sync disabled after client error", { status: error.status });
      this.#isSignedOut = true;
      this.#set({ status: "disabled", lastError });
      return;
    }
    const lastRetry = RETRY_DELAYS_MS.length - 1;
    const delayMs = RETRY_DELAYS_MS[Math.min(this.#failuresInARow, lastRetry)]!;
    this.#failuresInARow += 1;
    const reason = error instanceof ServiceError ? message.replace(/^API Error: /, "") : null;
    this.#set({ status: "retry", lastError, reason });
    this.#uploadIn(delayMs);
  }

  #set(changes: Partial<DraftSyncState>) {
    this.state = { ...this.state, ...changes };
    this.#onChange();
  }
}

/** An older text is needed where it can't be told in short by its changes to the new one. */
const isNeededBeside =
  ({ shown }: WholeText) =>
  ({ shown: older }: WholeText) =>
    shown !== undefined &&
    older?.editsBesideText === shown.editsBesideText &&
    describeChanges(shown, older) === null;
