import { Listeners } from "../../../model/Listeners";
import {
  type CodexNotes,
  layNotesOver,
  NO_NOTES,
  withThread,
} from "../../../services/codexNotes/CodexNotes";
import type { FieldEdits } from "../../../services/codexNotes/fieldEdits";
import { readCodexNotes } from "../../../services/codexNotes/readCodexNotes";
import { getCodexState, saveCodexState } from "../../../services/endpoints/codex";
import { windowName } from "../../../services/endpoints/knownTexts";
import { logger } from "../../../services/logger";
import type { CodexThread } from "../../../services/records/codex";
import type { UserEmail } from "../../../services/records/userProfile";
import { isRefusal } from "../../../services/request/ServiceError";
import { findUnsent, forgetUnsent, keepUnsent } from "../../../services/unsentWork";

const SAVE_DEBOUNCE_MS = 1500;
/** Between one failure and the next try. */
const RETRY_MS = 15_000;

export interface CodexUser {
  token: string;
  userEmail?: UserEmail;
}

interface NotebookState {
  notes: CodexNotes;
  /** The service has told what it has, or it is known that it can't. */
  isLoaded: boolean;
  isSaving: boolean;
  saveError: string | null;
}

/**
 * The author's notes on one book, here and on the service. They outlive the panel that shows them until
 * the service has them all.
 */
export class CodexNotebook {
  #state: NotebookState = { notes: NO_NOTES, isLoaded: false, isSaving: false, saveError: null };
  readonly #listeners = new Listeners();
  readonly #bookId: string;
  /** Names what this machine keeps until the service has it. */
  readonly #subject: string;
  /** The closed windows from which some of that is. */
  #unsentIn: string[] = [];
  /** Null keeps the notes on this page. */
  #user: CodexUser | null;

  /** The notes as the service last had them. */
  #stored = NO_NOTES;
  /** Before that, nothing may be sent: it would replace what is not known here. */
  #isFetched = false;
  #isOpen = false;
  #isRefused = false;
  #timer?: ReturnType<typeof setTimeout>;
  /** One request after the other, so that no answer is older than what was sent before it. */
  #requests = Promise.resolve();

  constructor(bookId: string, user: CodexUser | null) {
    this.#bookId = bookId;
    this.#subject = `codex ${bookId}`;
    this.#user = user;
  }

  readonly getState = () => this.#state;

  readonly subscribe = this.#listeners.add;

  /** There are notes that the service lacks and may still take. */
  get isOnItsWay() {
    return this.#user !== null && !this.#isComplete && !this.#isRefused;
  }

  get #isComplete() {
    return this.#state.notes === this.#stored;
  }

  /** Loads the notes. What it gives back sends the rest, and is to be called when the panel goes. */
  open(user: CodexUser | null): () => void {
    this.#user = user;
    if (!user) {
      this.#change({ notes: withThread(this.#state.notes), isLoaded: true });
      return () => {};
    }
    this.#isOpen = true;
    this.#isFetched = false;
    this.#isRefused = false;
    this.#change({ isLoaded: false, saveError: null });
    clearTimeout(this.#timer);
    this.#enqueue(async () => {
      await this.#load();
      if (this.#isFetched) this.#synchronizeIn(SAVE_DEBOUNCE_MS);
    });
    return () => {
      this.#isOpen = false;
      this.flush();
    };
  }

  /** `change` answers the same record when there is nothing to do. */
  changeFieldEdits(change: (fieldEdits: FieldEdits) => FieldEdits) {
    const { notes } = this.#state;
    const fieldEdits = change(notes.fieldEdits);
    if (fieldEdits === notes.fieldEdits) return;
    this.#isRefused = false;
    this.#write({ ...notes, fieldEdits });
    this.#synchronizeIn(SAVE_DEBOUNCE_MS);
  }

  /** Threads wait for the next field edit or question, or for the panel to go. */
  changeThreads(change: (threads: CodexThread[]) => CodexThread[]) {
    const { notes } = this.#state;
    const threads = change(notes.threads);
    if (threads === notes.threads) return;
    this.#write({ ...notes, threads });
    if (!this.#isOpen) this.#synchronizeIn(SAVE_DEBOUNCE_MS);
  }

  /** Sends at once what the service lacks. Ends when it has that, or can't take it. */
  flush(): Promise<void> {
    clearTimeout(this.#timer);
    return this.#enqueue(async () => {
      if (this.isOnItsWay) await this.#synchronize();
    });
  }

  #write(notes: CodexNotes) {
    this.#change({ notes });
    if (this.#user) keepUnsent(this.#subject, { notes }).catch(warn);
  }

  /** What a crash has left of this notebook comes to what is in it. */
  async #takeUnsent() {
    const left = await findUnsent(this.#subject).catch(warn);
    if (!left?.length) return;
    const notes = left.reduce(
      (own, { parts }) => layNotesOver(own, readCodexNotes(parts.notes ?? {})),
      this.#state.notes,
    );
    this.#unsentIn = left.map(({ window }) => window);
    this.#change({ notes });
  }

  #synchronizeIn(ms: number) {
    clearTimeout(this.#timer);
    if (!this.#user || (!this.#isOpen && this.#isComplete)) return;
    this.#timer = setTimeout(() => this.#enqueue(() => this.#synchronize()), ms);
  }

  #enqueue(request: () => Promise<void>) {
    this.#requests = this.#requests.then(request);
    return this.#requests;
  }

  async #synchronize() {
    if (!this.#isFetched) await this.#load();
    if (this.#isFetched) await this.#save();
  }

  async #load() {
    if (!this.#user) return;
    const { token, userEmail } = this.#user;
    await this.#takeUnsent();
    this.#change({ saveError: null });
    try {
      const stored = readCodexNotes(await getCodexState(this.#bookId, token, userEmail));
      const own = this.#state.notes;
      const notes = withThread(this.#isComplete ? stored : layNotesOver(stored, own));
      this.#stored = stored;
      this.#isFetched = true;
      this.#change({ notes, isLoaded: true });
    } catch (error) {
      console.error("Failed to load Codex state", error);
      const notes = withThread(this.#state.notes);
      if (this.#isComplete) this.#stored = notes;
      this.#change({ notes, isLoaded: true });
      this.#fail("Failed to load Codex state from server", error);
    }
  }

  async #save() {
    if (!this.#user) return;
    const { token, userEmail } = this.#user;
    const { notes } = this.#state;
    this.#change({ isSaving: true, saveError: null });
    try {
      const state = {
        bookId: this.#bookId,
        userId: userEmail || "anon",
        ...notes,
        conflicts: [],
        speculativeEntries: [],
      };
      await saveCodexState(this.#bookId, state, token, userEmail);
      this.#stored = notes;
      if (this.#isComplete) {
        for (const window of [windowName, ...this.#unsentIn.splice(0)]) {
          forgetUnsent(this.#subject, window).catch(warn);
        }
      }
    } catch (error) {
      console.error("Failed to save Codex state", error);
      this.#fail("Failed to save changes to server", error);
    }
    this.#change({ isSaving: false });
  }

  #fail(saveError: string, error: unknown) {
    this.#change({ saveError });
    this.#isRefused = isRefusal(error);
    if (!this.#isRefused) this.#synchronizeIn(RETRY_MS);
  }

  #change(change: Partial<NotebookState>) {
    this.#state = { ...this.#state, ...change };
    this.#listeners.tell();
  }
}

const warn = (error: unknown) => {
  logger.warn("[Codex] This machine could not keep the notes", { reason: String(error) });
};
