import { mkdir, readdir } from "node:fs/promises";
import { join } from "node:path";
import type { UserEmail, UserProfile } from "../../src/services/records/userProfile";
import { Author } from "./Author";
import { leaveOutDamaged } from "./jsonFile";
import { isIdOf, isReadableId, readableId } from "./readableId";
import { Sessions } from "./Sessions";

/** All that the service keeps, in plain files below one folder. */
export class Store {
  readonly sessions: Sessions;
  /** Holds a folder for each author. */
  readonly folder: string;
  readonly #authors = new Map<string, Author>();
  readonly #idsByEmail = new Map<string, string>();

  private constructor(folder: string, sessions: Sessions) {
    this.folder = join(folder, "authors");
    this.sessions = sessions;
  }

  static async open(folder: string): Promise<Store> {
    const store = new Store(folder, await Sessions.open(join(folder, "sessions.json")));
    await mkdir(store.folder, { recursive: true, mode: 0o700 });
    for (const id of (await readdir(store.folder)).filter(isReadableId)) {
      const author = new Author(id, join(store.folder, id));
      const profile = await author.read<UserProfile>("profile").catch(emptyIfDamaged);
      if (!profile) continue;
      await author.books.removeUnfinished();
      store.#remember(author, profile.email);
    }
    return store;
  }

  /** No account was made here yet. */
  get isNew(): boolean {
    return this.#authors.size === 0;
  }

  author(id: string): Author | undefined {
    return this.#authors.get(id);
  }

  authorWithEmail(email: string): Author | undefined {
    const id = this.#idsByEmail.get(email.toLowerCase());
    if (id) return this.#authors.get(id);
    // Where the profile is damaged, the name of the folder still tells whose it is.
    const known = new Set(this.#idsByEmail.values());
    return [...this.#authors.values()].find(({ id }) => !known.has(id) && isIdOf(id, email));
  }

  /** Of an author who has just signed in with it: a damaged profile has lost it. */
  async keepEmail(author: Author, email: UserEmail) {
    if (this.#idsByEmail.has(email.toLowerCase())) return;
    await author.update<UserProfile>("profile", (old) => ({ ...old, email }));
    this.#remember(author, email);
  }

  /** `prepare` fills the folder; only then the account exists, also after a power cut. */
  async addAuthor(
    profile: UserProfile & { email: UserEmail },
    prepare: (author: Author) => Promise<void>,
  ): Promise<Author> {
    const id = readableId(profile.email, "author");
    const author = new Author(id, join(this.folder, id));
    await mkdir(author.folder, { recursive: true });
    await prepare(author);
    await author.update("profile", () => profile);
    this.#remember(author, profile.email);
    return author;
  }

  #remember(author: Author, email: string | undefined) {
    this.#authors.set(author.id, author);
    if (email) this.#idsByEmail.set(email.toLowerCase(), author.id);
  }
}

function emptyIfDamaged(error: unknown): UserProfile {
  leaveOutDamaged(error);
  return {};
}
