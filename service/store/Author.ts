import { mkdir, readdir, stat } from "node:fs/promises";
import { join } from "node:path";
import type { WritingSession } from "../../src/services/records/writingSession";
import { Bookshelf } from "./Bookshelf";
import { ifThere } from "./ifThere";
import { leaveOutDamaged, readJson, updateJson } from "./jsonFile";

/** What the service keeps for an author besides the books, each in a JSON file of its own. */
type AuthorFile = "activity" | "feedback" | "goals" | "password" | "profile" | "writing weeks";

/** One account: whoever holds it reaches the files of this author, and no others. */
export class Author {
  readonly id: string;
  readonly folder: string;
  readonly books: Bookshelf;
  readonly #sessions: string;

  constructor(id: string, folder: string) {
    this.id = id;
    this.folder = folder;
    this.books = new Bookshelf(join(folder, "books"));
    this.#sessions = join(folder, "writing sessions");
  }

  /** Undefined while nothing has been kept under the name. */
  read = <T>(name: AuthorFile) => readJson<T>(this.#path(name));

  /** Changes of one file wait for each other. */
  update = <T>(name: AuthorFile, change: (old: T | undefined) => T) =>
    updateJson<T>(this.#path(name), change);

  /** Newest first. */
  async readSessions(): Promise<WritingSession[]> {
    const sessions = await Promise.all((await this.#listSessionFiles()).map(this.readSession));
    return sessions.flatMap((session) => session ?? []).sort((a, b) => b.startTime - a.startTime);
  }

  /** When each session was last changed, by the name of its file. */
  async listSessions(): Promise<Map<string, number>> {
    const changes = (await this.#listSessionFiles()).map(
      async (file): Promise<[string, number]> => [
        file,
        (await stat(join(this.#sessions, file))).mtimeMs,
      ],
    );
    return new Map(await Promise.all(changes));
  }

  /** Undefined when its file is damaged. */
  readSession = (file: string): Promise<WritingSession | undefined> =>
    readJson<WritingSession>(join(this.#sessions, file)).catch(leaveOutDamaged);

  /** The id has to be fit for the name of a file. */
  async updateSession(
    id: string,
    change: (old: WritingSession | undefined) => WritingSession,
  ): Promise<WritingSession> {
    await mkdir(this.#sessions, { recursive: true });
    return updateJson(join(this.#sessions, `${id}.json`), change);
  }

  async #listSessionFiles(): Promise<string[]> {
    const names = (await ifThere(readdir(this.#sessions))) ?? [];
    return names.filter((name) => name.endsWith(".json"));
  }

  #path = (name: AuthorFile) => join(this.folder, `${name}.json`);
}
