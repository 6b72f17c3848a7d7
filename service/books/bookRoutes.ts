import { basename } from "node:path";
import { Hono } from "hono";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import type { ServiceEnv } from "../serviceEnv";
import { currentFile, etagOf } from "../store/Bookshelf";
import { recordNewVersion } from "../writing/activity";
import { rebuildBook, withWholeText } from "./damagedTexts";
import { addBook, authorsFields } from "./newBook";
import { isPublished, published, withDraft, withoutDraft } from "./publishing";
import { saveDraftAsCheckpoint } from "./saveDraftAsCheckpoint";
import { sendDocx } from "./sendFile";
import { measureApart } from "./textsApart";
import { bookDataIn, readUpload, receiveForm, senderIn } from "./upload";
import { wholeRecord } from "./wholeRecord";

/** The shelf, and the text that the author works on. */
export const bookRoutes = () =>
  new Hono<ServiceEnv>()
    .get("/api/books", async (context) =>
      context.json(await context.var.author.books.list(rebuildBook)),
    )
    .post("/api/books", receiveForm, async (context) => {
      const { form } = context.var;
      const upload = await readUpload(form);
      return context.json(await addBook(context.var.author, upload, bookDataIn(form)));
    })
    .post("/api/books/new-version", receiveForm, async (context) => {
      const { author, form } = context.var;
      const upload = await readUpload(form);
      const bookId = textOf(bookDataIn(form).id);
      const before = await author.books.readRecord(bookId);
      const { record } = await author.books.change(bookId, async (book, texts) => {
        const file = await texts.keep(upload.path, upload.sender);
        const { record, ...kept } = withoutDraft(await saveDraftAsCheckpoint(book, texts));
        // What was told of the old pages says nothing of the new ones.
        const { pagesAnalysisComplete: _, ...rest } = record;
        return published({ ...kept, record: rest }, { ...upload, file, source: "import" });
      });
      await recordNewVersion(author, before, record);
      return context.json(await wholeRecord(author.books, bookId));
    })
    .get("/api/books/:bookId", async (context) => {
      const { books } = context.var.author;
      const bookId = context.req.param("bookId");
      await books.change(bookId, withWholeText);
      return context.json(await wholeRecord(books, bookId));
    })
    .put("/api/books/:bookId", async (context) => {
      const changes = authorsFields(await jsonBody(context));
      const { books } = context.var.author;
      const bookId = context.req.param("bookId");
      await books.updateRecord(bookId, (record) => ({ ...record, ...changes }));
      return context.json(await wholeRecord(books, bookId));
    })
    .delete("/api/books/:bookId", async (context) => {
      await context.var.author.books.remove(context.req.param("bookId"));
      return context.json({ deleted: true });
    })
    .get("/api/books/:bookId/docx", async (context) => {
      const { books } = context.var.author;
      const bookId = context.req.param("bookId");
      const { record } = await books.change(bookId, withWholeText);
      return books.withText(bookId, async (path) => {
        const etag = etagOf(basename(path));
        context.header("ETag", etag);
        if (context.req.header("If-None-Match") === etag) return context.body(null, 304);
        return sendDocx(context, path, record.fileName ?? "manuscript.docx");
      });
    })
    .put("/api/books/:bookId/draft", receiveForm, async (context) => {
      const { author, form } = context.var;
      const { digest, wordCount } = await measureApart(form.path).catch((cause: Error) => {
        // Not refused for good: the page sends the draft again, and says so to the author.
        throw new Refusal(503, `The draft can't be kept: ${cause.message}.`, { cause });
      });
      const { replaces } = form.fields;
      const sender = senderIn(form);
      const next = await author.books.change(context.req.param("bookId"), async (book, texts) => {
        // Another window may have saved the draft. Of the sender's own, only the answer was lost.
        const file = currentFile(book);
        const isOwn = sender !== undefined && file.includes(sender);
        const isKnown = replaces === undefined || replaces === etagOf(file) || isOwn;
        const kept = isKnown ? book : await saveDraftAsCheckpoint(book, texts);
        return isPublished(kept, digest)
          ? withoutDraft(kept)
          : withDraft(kept, { file: await texts.keep(form.path, sender), wordCount });
      });
      const { draftUpdatedAt } = next.record;
      return context.json({ draftUpdatedAt, etag: etagOf(currentFile(next)) });
    })
    .delete("/api/books/:bookId/draft", async (context) => {
      await context.var.author.books.change(context.req.param("bookId"), async (book, texts) =>
        withoutDraft(await saveDraftAsCheckpoint(book, texts)),
      );
      return context.json({ discarded: true });
    });
