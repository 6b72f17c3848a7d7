import { createHash, randomBytes } from "node:crypto";
import { leaveOutDamaged, readJson, updateJson } from "./jsonFile";

/** By the hash of the token: who reads the file can't sign in with it. */
type StoredSessions = Record<string, Session>;

interface Session {
  authorId: string;
  usedAt: number;
  /** The author has signed out. */
  endsAt?: number;
}

const DAY_MS = 24 * 60 * 60 * 1000;
/** Whoever hasn't come back for so long signs in again. */
const LIFETIME_MS = 180 * DAY_MS;
/** What a page still sends when its author signs out arrives within this time. */
const LAST_WORDS_MS = 60_000;

/** Who is signed in, also after a restart. */
export class Sessions {
  readonly #path: string;
  #known: StoredSessions;

  private constructor(path: string, known: StoredSessions) {
    this.#path = path;
    this.#known = known;
  }

  static async open(path: string): Promise<Sessions> {
    const known = await readJson<StoredSessions>(path).catch(leaveOutDamaged);
    return new Sessions(path, known ?? {});
  }

  /** Answers the token of the new session. */
  async begin(authorId: string): Promise<string> {
    const token = randomBytes(32).toString("base64url");
    await this.#use(hash(token), authorId);
    return token;
  }

  /** The id of the author who holds the token. */
  async authorOf(token: string): Promise<string | undefined> {
    const key = hash(token);
    const session = this.#known[key];
    if (!session || isOver(session)) return undefined;
    if (!session.endsAt && Date.now() - session.usedAt > DAY_MS)
      await this.#use(key, session.authorId);
    return session.authorId;
  }

  async end(token: string) {
    const key = hash(token);
    const session = this.#known[key];
    if (!session) return;
    const ending = { ...session, endsAt: Date.now() + LAST_WORDS_MS };
    await this.#update((sessions) => [...sessions, [key, ending]]);
  }

  /** After a new password nobody stays signed in with the old one. */
  async endAllOf(authorId: string) {
    await this.#update((sessions) =>
      sessions.filter(([, session]) => session.authorId !== authorId),
    );
  }

  async #use(key: string, authorId: string) {
    const session = { authorId, usedAt: Date.now() };
    // Books can be read from a full disk, too: then the session lasts as long as the service.
    await this.#update((sessions) => [...sessions, [key, session]]).catch((error) =>
      console.error("[service]", error),
    );
  }

  async #update(change: (sessions: Entries) => Entries) {
    const sessions = Object.entries(this.#known).filter(([, session]) => !isOver(session));
    this.#known = Object.fromEntries(change(sessions));
    await updateJson(this.#path, () => this.#known);
  }
}

type Entries = [key: string, session: Session][];

const hash = (token: string) => createHash("sha256").update(token).digest("hex");
const isOver = ({ usedAt, endsAt = usedAt + LIFETIME_MS }: Session) => Date.now() > endsAt;
