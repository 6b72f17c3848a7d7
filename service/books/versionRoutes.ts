import { Hono } from "hono";
import type { BookVersionEntry } from "../../src/services/records/bookVersionEntry";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import type { ServiceEnv } from "../serviceEnv";
import { currentFile, type StoredBook, type StoredVersion } from "../store/Bookshelf";
import { recordNewVersion } from "../writing/activity";
import { published, withCheckpoint, withDraft, withoutDraft } from "./publishing";
import { saveDraftAsCheckpoint } from "./saveDraftAsCheckpoint";
import { sendDocx } from "./sendFile";
import { measureApart } from "./textsApart";
import { wholeRecord } from "./wholeRecord";

/** The earlier texts of a book, and how the one that the author works on joins them. */
export const versionRoutes = () =>
  new Hono<ServiceEnv>()
    .get("/api/books/:bookId/versions", async (context) => {
      const { versions } = await context.var.author.books.read(context.req.param("bookId"));
      return context.json({ versions: versions.map(toEntry) });
    })
    .post("/api/books/:bookId/versions", async (context) => {
      const label = textOf((await jsonBody(context)).label) || "Snapshot";
      const { versions } = await context.var.author.books.change(
        context.req.param("bookId"),
        async (book, texts) => {
          const file = currentFile(book);
          const measures = await measureApart(await texts.read(file));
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
      const { record } = await context.var.author.books.change(bookId, async (book, texts) =>
        withDraft(await saveDraftAsCheckpoint(book, texts), versionIn(book, versionId).file),
      );
      return context.json({ draftUpdatedAt: record.draftUpdatedAt });
    })
    .post("/api/books/:bookId/versions/:versionId/promote", async (context) => {
      const { author } = context.var;
      const { bookId, versionId } = context.req.param();
      const body = await jsonBody(context);
      const notes = textOf(body.notes);
      const before = await author.books.readRecord(bookId);
      const { record } = await author.books.change(bookId, async (book, texts) => {
        const { file, label } = versionIn(book, versionId);
        const measures = await measureApart(await texts.read(file));
        const name = textOf(body.label) || label;
        return published(book, { ...measures, file, label: name, notes, source: "manual" });
      });
      await recordNewVersion(author, before, record, notes);
      return context.json({ book: await wholeRecord(author.books, bookId) });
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

/** What the page is told of a version. */
const toEntry = ({ file: _, digest: __, ...entry }: StoredVersion): BookVersionEntry => entry;

function versionIn({ versions }: StoredBook, id: string): StoredVersion {
  const version = versions.find((one) => one.id === id);
  if (!version) throw new Refusal(404, "The book has no such version.");
  return version;
}
