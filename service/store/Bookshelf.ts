import { randomBytes, randomUUID } from "node:crypto";
import { mkdir, readdir, rm } from "node:fs/promises";
import { join } from "node:path";
import type { BookRecord } from "../../src/services/records/bookRecord";
import type { BookVersionEntry } from "../../src/services/records/bookVersionEntry";
import { Refusal } from "../Refusal";
import { ifThere } from "./ifThere";
import { inTurn } from "./inTurn";
import { leaveOutDamaged, readJson, updateJson, writeJson } from "./jsonFile";
import { moveInto } from "./moveInto";
import { isReadableId, readableId } from "./readableId";
import { tryToRemove } from "./tryToRemove";

/**
 * A book as its folder keeps it. The texts are DOCX files that never change: a change writes a new
 * one, and takes place when `book.json`, which names the files, is replaced.
 */
export interface StoredBook {
  /** Without the results of analyses, which lie in a file of their own. */
  record: BookRecord;
  /** File of the published text. */
  manuscript: string;
  /** File of the text that the author works on, if it is another. */
  draft?: string;
  /** Newest first. */
  versions: StoredVersion[];
  /** Files that are to go: another program may hold one for a while. */
  replaced?: string[];
}

export interface StoredVersion extends BookVersionEntry {
  id: string;
  createdAt: number;
  notes?: string;
  file: string;
  /** Tells whether another text says the same. */
  digest: string;
}

/** The text that the author works on: the draft, else what is published. */
export const currentFile = ({ draft, manuscript }: StoredBook): string => draft ?? manuscript;

/** Tells one text of a book from its others, and in which window it was written. */
export const etagOf = (file: string) => `"${file}"`;

/** What stands beside the record of a book, each in a JSON file of its own. */
type Supplement = "analysis" | "analysisRun" | "codex" | "entities";

/** The texts in the folder of a book that is being changed, by the names of their files. */
export interface BookTexts {
  pathOf(file: string): string;
  /** Moves a text here. Answers the name of its new file, which holds that of its sender. */
  keep(path: string, sender?: string): Promise<string>;
}

/** Makes a book of the texts in its folder, of which the oldest comes first. */
export type Rebuild = (
  bookId: string,
  files: readonly string[],
  texts: BookTexts,
) => Promise<StoredBook>;

/** Begins the name of a text or folder that is no book yet, or no longer. */
const UNFINISHED = ".unfinished-";

/** The books of one author, each in a folder that is named by its id. */
export class Bookshelf {
  readonly #folder: string;

  constructor(folder: string) {
    this.#folder = folder;
  }

  /**
   * The records of all books, without the results of analyses. One that is damaged or gone is left out, or
   * made anew by `rebuild`.
   */
  async list(rebuild?: Rebuild): Promise<BookRecord[]> {
    const ids = (await ifThere(readdir(this.#folder))) ?? [];
    const books = await Promise.all(
      ids.filter(isReadableId).map(async (id) => {
        const book = await readJson<StoredBook>(this.#path(id, "book.json")).catch(leaveOutDamaged);
        return book ?? (rebuild && this.#rebuild(id, rebuild));
      }),
    );
    return books.flatMap((book) => book?.record ?? []);
  }

  /** Undefined for a folder without texts. */
  #rebuild(bookId: string, rebuild: Rebuild): Promise<StoredBook | undefined> {
    const folder = this.#path(bookId);
    return inTurn(folder, async () => {
      const files = await listTexts(folder);
      if (files.length === 0) return undefined;
      const rebuilt = await rebuild(bookId, files, textsIn(folder));
      // Another request may have been faster.
      const stored = updateJson<StoredBook>(join(folder, "book.json"), (old) => old ?? rebuilt);
      // On a full disk the author still sees all books.
      return stored.catch((error) => {
        console.error("[service]", error);
        return rebuilt;
      });
    });
  }

  /** Every operation on a book that isn't there is refused with 404. */
  async read(bookId: string): Promise<StoredBook> {
    const book = isReadableId(bookId)
      ? await readJson<StoredBook>(this.#path(bookId, "book.json"))
      : undefined;
    if (!book) throw new Refusal(404, "There is no such book on your shelf.");
    return book;
  }

  async readRecord(bookId: string): Promise<BookRecord> {
    return (await this.read(bookId)).record;
  }

  /** Answers the new record. Requests that change one book wait for each other. */
  async updateRecord(
    bookId: string,
    change: (record: BookRecord) => BookRecord,
  ): Promise<BookRecord> {
    const { record } = await this.change(bookId, (book) => ({
      ...book,
      record: change(book.record),
    }));
    return record;
  }

  /**
   * Answers what `read` makes of the file of a text, which no change removes until then. `choose` says which
   * text is meant, if not the one that the author works on.
   */
  withText<T>(
    bookId: string,
    read: (path: string) => Promise<T>,
    choose: (book: StoredBook) => string = currentFile,
  ): Promise<T> {
    return inTurn(this.#path(bookId), async () =>
      read(this.#path(bookId, choose(await this.read(bookId)))),
    );
  }

  /** The path for a new text. Whoever asks for it removes the file, if no book keeps it. */
  async newText(): Promise<string> {
    await mkdir(this.#folder, { recursive: true });
    return join(this.#folder, `${UNFINISHED}${randomUUID()}.docx`);
  }

  /** Undefined when the book has none yet. A damaged one counts as none, and the next change puts it aside. */
  async readSupplement<T>(bookId: string, name: Supplement): Promise<T | undefined> {
    await this.read(bookId);
    return readJson<T>(this.#path(bookId, `${name}.json`)).catch(leaveOutDamaged);
  }

  async updateSupplement<T>(
    bookId: string,
    name: Supplement,
    change: (old: T | undefined) => T,
  ): Promise<T> {
    await this.read(bookId);
    return updateJson(this.#path(bookId, `${name}.json`), change);
  }

  /** The one way in which a book changes: as a whole, or not at all. */
  change(
    bookId: string,
    change: (book: StoredBook, texts: BookTexts) => StoredBook | Promise<StoredBook>,
  ): Promise<StoredBook> {
    const folder = this.#path(bookId);
    return inTurn(folder, async () => {
      const stored = await this.read(bookId);
      const files = await listTexts(folder);
      const book = withFoundTexts(stored, files);
      const kept: string[] = [];
      try {
        const changed = await change(book, textsIn(folder, kept));
        if (changed === book) return stored;
        const replaced = without(files, textsOf(changed));
        const next = { ...changed, replaced };
        await writeJson(join(folder, "book.json"), next);
        await removeTexts(folder, replaced);
        return next;
      } catch (error) {
        await removeTexts(folder, kept);
        throw error;
      }
    });
  }

  /** `make` gets the id of the new book. */
  async add(
    title: string,
    make: (bookId: string, texts: BookTexts) => Promise<StoredBook>,
  ): Promise<StoredBook> {
    const bookId = readableId(title, "book");
    // The book appears on the shelf when it is complete.
    const unfinished = join(this.#folder, UNFINISHED + bookId);
    await mkdir(unfinished, { recursive: true });
    try {
      const book = await make(bookId, textsIn(unfinished));
      await writeJson(join(unfinished, "book.json"), book);
      await moveInto(unfinished, this.#path(bookId));
      return book;
    } catch (error) {
      await removeFolder(unfinished);
      throw error;
    }
  }

  async remove(bookId: string) {
    await inTurn(this.#path(bookId), async () => {
      await this.read(bookId);
      // Away at once: a half-emptied folder would still look like a book.
      const leaving = join(this.#folder, UNFINISHED + bookId);
      await moveInto(this.#path(bookId), leaving);
      await removeFolder(leaving);
    });
  }

  /** Removes what was begun when the service was killed. Only while no request is under way. */
  async removeUnfinished() {
    for (const name of (await ifThere(readdir(this.#folder))) ?? []) {
      if (!name.startsWith(UNFINISHED)) continue;
      await removeFolder(join(this.#folder, name));
    }
  }

  #path = (bookId: string, file = "") => join(this.#folder, bookId, file);
}

const removeFolder = (path: string) => rm(path, { recursive: true, force: true, maxRetries: 5 });

/** `kept` takes the names of the new files. */
const textsIn = (folder: string, kept: string[] = []): BookTexts => ({
  pathOf: (file) => join(folder, file),
  async keep(path, sender) {
    // In the order of time, also where `book.json` is lost.
    const time = new Date().toISOString().slice(0, -1).replace("T", " ").replaceAll(":", ".");
    const name = [time, randomBytes(3).toString("hex"), sender].filter(Boolean).join(" ");
    const file = `${name}.docx`;
    await moveInto(path, join(folder, file));
    kept.push(file);
    return file;
  },
});

// Only names that are given here: the author may keep files of his own in the folder.
const TEXT_FILE = /^\d{4}-\d\d-\d\d \d\d\.\d\d\.\d\d(\.\d{3})? [0-9a-f]{6}( [0-9a-f]{8})?\.docx$/;

/** The oldest comes first. */
const listTexts = async (folder: string): Promise<string[]> =>
  ((await ifThere(readdir(folder))) ?? []).filter((name) => TEXT_FILE.test(name)).sort();

const removeTexts = (folder: string, files: readonly string[]) =>
  Promise.all(files.map((file) => tryToRemove(join(folder, file))));

const textsOf = ({ manuscript, draft = manuscript, versions }: StoredBook): string[] => [
  manuscript,
  draft,
  ...versions.map(({ file }) => file),
];

function without(files: readonly string[], others: readonly string[]): string[] {
  const left = new Set(others);
  return files.filter((file) => !left.has(file));
}

/**
 * The book with the texts of which its record doesn't know, since it is an older one: it came out of a backup,
 * or the newer one is still on its way from another machine. They keep their names, for that to find them.
 */
function withFoundTexts(book: StoredBook, files: readonly string[]): StoredBook {
  const found = without(files, [...textsOf(book), ...(book.replaced ?? [])]);
  if (found.length === 0) return book;
  const versions = found.map((file): StoredVersion => {
    const time = file.replace(/^(\S+) (\d\d)\.(\d\d)\.(\d\d)(\.\d+)? .*/, "$1T$2:$3:$4$5Z");
    const label = "Found in the book’s folder";
    const createdAt = Date.parse(time);
    return { id: randomUUID(), label, createdAt, source: "pre-replace", file, digest: file };
  });
  const all = [...book.versions, ...versions].sort((a, b) => b.createdAt - a.createdAt);
  return { ...book, versions: all };
}
