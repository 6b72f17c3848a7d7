/*
 * Answers the requests about a book's versions: listing, adding, publishing, restoring, promoting
 * and downloading them. The routes that alter a book do so inside `change`, whose callback
 * measures or checks the text and then returns a new book built by the functions of `publishing`.
 * Restoring makes a version the draft, while publishing and promoting make a text the manuscript.
 * Both of these read the record before the change as well, since `recordNewVersion` is given the
 * state on either side.
 */
import type { BookVersionEntry } from "../../src/services/records/bookVersionEntry";
import type { AuthorRoutes } from "../answerRequests";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import {
  type Bookshelf,
  currentFile,
  etagOf,
  type StoredBook,
  type StoredVersion,
} from "../store/Bookshelf";
import { recordNewVersion } from "../writing/activity";
import { isWhole } from "./damagedTexts";
import { published, withCheckpoint, withDraft, withoutDraft } from "./publishing";
import { saveDraftAsCheckpoint } from "./saveDraftAsCheckpoint";
import { sendDocx } from "./sendFile";
import { measureApart } from "./textsApart";
import { bringsForm, receiveForm } from "./upload";
import { wholeRecord } from "./wholeRecord";

/** The earlier texts of a book, and how the one that the author works on joins them. */
export const versionRoutes = {
  "GET /api/books/:bookId/versions": async ({ author, bookId }) => {
    const { versions } = await author.books.read(bookId);
    return { versions: versions.map(toEntry) };
  },
  "POST /api/books/:bookId/versions": async ({ author: { books }, bookId, context }) => {
    // The text of the book becomes a version, or the one that comes along.
    if (!bringsForm(context)) return addVersion(books, bookId, await jsonBody(context));
    // `receiveForm` removes the file at this path once the work is over, so `addVersion` has to
    // hand it to `texts.keep` before it returns.
    return receiveForm(context, (form) => addVersion(books, bookId, form.fields, form.path));
  },
  "POST /api/books/:bookId/publish": async ({ author, bookId, context }) => {
    // An empty label has to become undefined: `published` falls back to "Version 3" or the like
    // with `??`, which would let an empty string through.
    const label = textOf((await jsonBody(context)).label) || undefined;
    const before = await author.books.readRecord(bookId);
    const { record } = await author.books.change(bookId, async (book, texts) => {
      // The file is looked up while the draft is still there. `withoutDraft` comes before
      // `published`, which would otherwise date a remaining draft as newer than the version.
      const file = currentFile(book);
      const measures = await measureApart(texts.pathOf(file));
      return published(withoutDraft(book), { ...measures, file, label, source: "manual" });
    });
    await recordNewVersion(author, before, record);
    return { book: await wholeRecord(author.books, bookId) };
  },
  "POST /api/books/:bookId/versions/:versionId/restore": async ({ author, bookId, versionId }) => {
    const next = await author.books.change(bookId, async (book, texts) => {
      const version = versionIn(book, versionId);
      if (!(await isWhole(texts, version.file))) {
        throw new Refusal(400, "This version is damaged.");
      }
      // The order matters: the draft's words join the versions before `withDraft` replaces them.
      // The draft then shares the version's file, so restoring another version right afterwards
      // adds no second checkpoint of the same text.
      return withDraft(await saveDraftAsCheckpoint(book, texts), version);
    });
    const { draftUpdatedAt } = next.record;
    return { draftUpdatedAt, etag: etagOf(currentFile(next)) };
  },
  "POST /api/books/:bookId/versions/:versionId/promote": async ({
    author,
    bookId,
    versionId,
    context,
  }) => {
    const body = await jsonBody(context);
    const notes = textOf(body.notes);
    const before = await author.books.readRecord(bookId);
    const next = await author.books.change(bookId, async (book, texts) => {
      const { file, label } = versionIn(book, versionId);
      const measures = await measureApart(texts.pathOf(file));
      // Without a new name the version's own is used again, so promoting "Second" gives another
      // version called "Second".
      const name = textOf(body.label) || label;
      // Unlike publishing, this leaves a draft in place; `published` dates it one millisecond
      // after the new version.
      return published(book, { ...measures, file, label: name, notes, source: "manual" });
    });
    await recordNewVersion(author, before, next.record, notes);
    const book = await wholeRecord(author.books, bookId);
    return { book, etag: etagOf(currentFile(next)) };
  },
  "GET /api/books/:bookId/versions/:versionId/download": async ({
    author: { books },
    bookId,
    versionId,
    context,
  }) => {
    const book = await books.read(bookId);
    const { label, file } = versionIn(book, versionId);
    // The title "Part 1/2" with the label "First" gives "Part 1_2 – First.docx". A missing title
    // or label takes its dash with it.
    const name = [book.record.title, label]
      .filter(Boolean)
      .join(" – ")
      .replace(/[/\\:*?"<>|]/g, "_");
    const send = (path: string) => sendDocx(context, path, `${name}.docx`);
    return books.withText(bookId, send, () => file);
  },
} satisfies Partial<AuthorRoutes>;

async function addVersion(
  books: Bookshelf,
  bookId: string,
  { label }: { label?: unknown },
  path?: string,
): Promise<BookVersionEntry> {
  const { versions } = await books.change(bookId, async (book, texts) => {
    const measures = await measureApart(path ?? texts.pathOf(currentFile(book)));
    // Measuring comes first, so a text that can't be read fails before it is kept. Without a path
    // the version shares the file of the current text.
    const file = path ? await texts.keep(path) : currentFile(book);
    const name = textOf(label) || "Snapshot";
    return withCheckpoint(book, { ...measures, file, label: name, source: "manual" });
  });
  // `withCheckpoint` puts the new version in front, so the list can't be empty and its first entry
  // is the one just added.
  return toEntry(versions[0]!);
}

/** What the page is told of a version. */
const toEntry = ({ file: _, digest: __, ...entry }: StoredVersion): BookVersionEntry => entry;

function versionIn({ versions }: StoredBook, id: string): StoredVersion {
  const version = versions.find((one) => one.id === id);
  if (!version) throw new Refusal(404, "The book has no such version.");
  return version;
}
