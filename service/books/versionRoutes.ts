import { type Context, Hono } from "hono";
import type { BookVersionEntry } from "../../src/services/records/bookVersionEntry";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import type { ServiceEnv } from "../serviceEnv";
import { currentFile, etagOf, type StoredBook, type StoredVersion } from "../store/Bookshelf";
import { recordNewVersion } from "../writing/activity";
import { isWhole } from "./damagedTexts";
import { published, withCheckpoint, withDraft, withoutDraft } from "./publishing";
import { saveDraftAsCheckpoint } from "./saveDraftAsCheckpoint";
import { sendDocx } from "./sendFile";
import { measureApart } from "./textsApart";
import { fileIn, formOf } from "./upload";
import { wholeRecord } from "./wholeRecord";

/** The earlier texts of a book, and how the one that the author works on joins them. */
export const versionRoutes = () =>
  new Hono<ServiceEnv>()
    .get("/api/books/:bookId/versions", async (context) => {
      const { versions } = await context.var.author.books.read(context.req.param("bookId"));
      return context.json({ versions: versions.map(toEntry) });
    })
    .post("/api/books/:bookId/versions", async (context) => {
      const { label, docx } = await readSnapshot(context);
      const { versions } = await context.var.author.books.change(
        context.req.param("bookId"),
        async (book, texts) => {
          const measures = await measureApart(docx ?? (await texts.read(currentFile(book))));
          const file = docx ? await texts.keep(docx) : currentFile(book);
          return withCheckpoint(book, { ...measures, file, label, source: "manual" });
        },
      );
      return context.json(toEntry(versions[0]!));
    })
    .post("/api/books/:bookId/publish", async (context) => {
      const { author } = context.var;
      const bookId = context.req.param("bookId");
      const label = textOf((await jsonBody(context)).label) || undefined;
      const before = await author.books.readRecord(bookId);
      const { record } = await author.books.change(bookId, async (book, texts) => {
        const file = currentFile(book);
        const measures = await measureApart(await texts.read(file));
        return published(withoutDraft(book), { ...measures, file, label, source: "manual" });
      });
      await recordNewVersion(author, before, record);
      return context.json({ book: await wholeRecord(author.books, bookId) });
    })
    .post("/api/books/:bookId/versions/:versionId/restore", async (context) => {
      const { bookId, versionId } = context.req.param();
      const next = await context.var.author.books.change(bookId, async (book, texts) => {
        const version = versionIn(book, versionId);
        if (!(await isWhole(texts, version.file))) {
          throw new Refusal(400, "This version is damaged.");
        }
        return withDraft(await saveDraftAsCheckpoint(book, texts), version);
      });
      const { draftUpdatedAt } = next.record;
      return context.json({ draftUpdatedAt, etag: etagOf(currentFile(next)) });
    })
    .post("/api/books/:bookId/versions/:versionId/promote", async (context) => {
      const { author } = context.var;
      const { bookId, versionId } = context.req.param();
      const body = await jsonBody(context);
      const notes = textOf(body.notes);
      const before = await author.books.readRecord(bookId);
      const next = await author.books.change(bookId, async (book, texts) => {
        const { file, label } = versionIn(book, versionId);
        const measures = await measureApart(await texts.read(file));
        const name = textOf(body.label) || label;
        return published(book, { ...measures, file, label: name, notes, source: "manual" });
      });
      await recordNewVersion(author, before, next.record, notes);
      const book = await wholeRecord(author.books, bookId);
      return context.json({ book, etag: etagOf(currentFile(next)) });
    })
    .get("/api/books/:bookId/versions/:versionId/download", async (context) => {
      const { bookId, versionId } = context.req.param();
      const { books } = context.var.author;
      const book = await books.read(bookId);
      const { label, file } = versionIn(book, versionId);
      const name = [book.record.title, label]
        .filter(Boolean)
        .join(" – ")
        .replace(/[/\\:*?"<>|]/g, "_");
      const { docx } = await books.readText(bookId, () => file);
      return sendDocx(context, docx, `${name}.docx`);
    });

/** The text of the book becomes a version, or the one that comes along. */
async function readSnapshot(context: Context) {
  const isForm = context.req.header("Content-Type")?.startsWith("multipart/");
  const form = isForm ? await formOf(context) : undefined;
  const label = textOf(form ? form.get("label") : (await jsonBody(context)).label) || "Snapshot";
  return { label, docx: form && new Uint8Array(await fileIn(form, "file").arrayBuffer()) };
}

/** What the page is told of a version. */
const toEntry = ({ file: _, digest: __, ...entry }: StoredVersion): BookVersionEntry => entry;

function versionIn({ versions }: StoredBook, id: string): StoredVersion {
  const version = versions.find((one) => one.id === id);
  if (!version) throw new Refusal(404, "The book has no such version.");
  return version;
}
