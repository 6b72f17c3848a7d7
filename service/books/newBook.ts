/*
 * Puts an uploaded manuscript on the shelf as a book with its first version, and picks from the
 * page's data what an author may set. `addBook` looks for the same book first and adds one only if
 * there is none. `authorsFields` also serves later changes of a record, so both ways accept the
 * same fields.
 */
import { createHash } from "node:crypto";
import { createReadStream } from "node:fs";
import { pipeline } from "node:stream/promises";
import type { BookRecord } from "../../src/services/records/bookRecord";
import type { Author } from "../store/Author";
import { inTurn } from "../store/inTurn";
import { recordActivity } from "../writing/activity";
import { published } from "./publishing";
import type { Upload } from "./upload";

/** Puts a manuscript on the author's shelf. `data` is what the page says about the book. */
export function addBook(
  author: Author,
  upload: Upload,
  data: Record<string, unknown>,
): Promise<BookRecord> {
  const { books } = author;
  // An empty title is dropped by `authorsFields`, so the file name steps in: "two.docx" gives
  // "two".
  const { title = upload.fileName.replace(/\.docx$/i, ""), ...details } = authorsFields(data);
  // Without a number from the page a repeated request gets a new time, and so counts as another
  // book.
  const createdAt = typeof data.createdAt === "number" ? data.createdAt : Date.now();

  // Search and adding share one turn per author. Side by side, two equal requests could both find
  // nothing and both add the book.
  return inTurn(`new books of ${author.id}`, async () => {
    // The page asks again when the answer got lost: the book must not stand there twice.
    const same = (book: BookRecord) => book.createdAt === createdAt && book.title === title;
    const earlier = (await books.list()).find(same);
    if (earlier) return earlier;

    const { record } = await books.add(title, async (id, texts) => {
      const { fileName, path, sender } = upload;
      // Covers every byte of the file, unlike the digest of `measureText`, which passes over
      // `docProps/`.
      const knownFiles = [{ name: fileName, digest: await digestOf(path) }];
      const file = await texts.keep(path, sender);
      // `knownFiles` stands last, so the list made here wins over one that the page sent.
      const record = { id, title, fileName, createdAt, gcsPath: id, ...details, knownFiles };
      return published(
        { record, manuscript: file, versions: [] },
        { ...upload, file, source: "import" },
      );
    });
    // Reached only for a new book; a repeated request has returned before and adds no second
    // entry.
    await recordActivity(author, { type: "created", bookTitle: title });
    return record;
  });
}

/**
 * Streams the file, so that a large manuscript needn't be in memory as a whole.
 */
async function digestOf(path: string): Promise<string> {
  const hash = createHash("sha256");
  await pipeline(createReadStream(path), hash);
  return hash.digest("hex");
}

/** What the author decides about a book; the rest is the service's to say. */
export function authorsFields(data: Record<string, unknown>): Partial<BookRecord> {
  const fields = Object.entries(AUTHORS_FIELDS).filter(
    ([name, type]) => typeof data[name] === type,
  );
  // `typeof null` is "object" too, so null gets this far and is dropped here. An empty string also
  // goes, which means that a change with an empty title keeps the old one.
  return Object.fromEntries(
    fields
      .map(([name]) => [name, data[name]])
      .filter(([, value]) => value !== null && value !== ""),
  );
}

const AUTHORS_FIELDS = {
  title: "string",
  knownFiles: "object",
  versionTags: "object",
  seriesId: "string",
  criticId: "string",
  criticTone: "number",
  criticToneTargets: "object",
  analysisOptions: "object",
  deepAnalysisEnabled: "boolean",
} satisfies Partial<Record<keyof BookRecord, string>>;
