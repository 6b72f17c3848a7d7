import {
  getWritingProfile,
  getWritingSessions,
  saveWritingSession,
  updateWritingSession,
} from "./endpoints/writing";
import type { Credentials, UserEmail } from "./records/userProfile";
import type { WritingProfile } from "./records/writingProfile";
import type { WritingSession } from "./records/writingSession";

const FLUSH_INTERVAL_MS = 120_000;
/** Where a session waits that could not be sent. */
const LS_KEY = "wi_partial_session";

type GetSnapshot = () => WritingSession | null;

/** Sends writing sessions to the service while they run and when they end. */
export class WritingIntelligenceService {
  #author?: Credentials;
  #running?: { stop: () => void };

  /** To be called before each session. A session that was left over is sent now. */
  init(token: string, userEmail?: UserEmail) {
    if (this.#running && token === this.#author?.[0]) return;
    this.#author = token ? [token, userEmail] : undefined;
    void this.#sendKept();
  }

  /** Does nothing while another session runs. */
  beginSession(sessionId: string, getSnapshot: GetSnapshot) {
    if (this.#running) return;
    const keepSnapshot = () => {
      const snapshot = getSnapshot();
      if (snapshot) keep(snapshot);
    };
    window.addEventListener("beforeunload", keepSnapshot);
    const heartbeat = setInterval(() => this.#flush(sessionId, getSnapshot), FLUSH_INTERVAL_MS);
    this.#running = {
      stop: () => {
        window.removeEventListener("beforeunload", keepSnapshot);
        clearInterval(heartbeat);
      },
    };
  }

  /** Ends when the upload has, whether it succeeded or not. */
  async endSession(session: WritingSession): Promise<void> {
    this.#stop();
    keep(null);
    if (!this.#author || session.wordsTyped === 0) return;
    try {
      await saveWritingSession(session, ...this.#author);
    } catch (error) {
      console.warn("[WI] Failed to save session on end:", error);
      keep(session);
    }
  }

  destroy() {
    this.#stop();
    this.#author = undefined;
  }

  async fetchProfile(): Promise<WritingProfile | null> {
    if (!this.#author) return null;
    return getWritingProfile(...this.#author).catch(() => null);
  }

  async fetchRecentSessions(limit = 30): Promise<WritingSession[]> {
    if (!this.#author) return [];
    const [token, userEmail] = this.#author;
    return getWritingSessions(token, userEmail, limit).catch(() => []);
  }

  #stop() {
    this.#running?.stop();
    this.#running = undefined;
  }

  async #flush(sessionId: string, getSnapshot: GetSnapshot) {
    const snapshot = getSnapshot();
    if (!this.#author || !snapshot?.wordsTyped) return;
    try {
      await updateWritingSession(sessionId, snapshot, ...this.#author);
    } catch (error) {
      console.warn("[WI] Heartbeat flush failed:", error);
    }
  }

  /** A kept session gets one more chance. */
  async #sendKept() {
    if (!this.#author) return;
    try {
      const session: WritingSession | null = JSON.parse(localStorage.getItem(LS_KEY) ?? "null");
      keep(null);
      if (session?.sessionId) await saveWritingSession(session, ...this.#author);
    } catch {
      // These figures are not worth more trouble.
    }
  }
}

/** Null forgets the one that is kept. */
function keep(session: WritingSession | null) {
  try {
    if (session) localStorage.setItem(LS_KEY, JSON.stringify(session));
    else localStorage.removeItem(LS_KEY);
  } catch {
    // The page's storage is full or closed: the figures are lost, the text is not.
  }
}

export const writingIntelligenceService = new WritingIntelligenceService();
