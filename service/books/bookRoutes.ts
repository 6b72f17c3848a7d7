/*
 * Answers requests about the shelf, one book and its draft. Uploads pass through `receiveForm`,
 * are stored with `texts.keep`, and only then get named in the book. Texts change inside
 * `books.change`, whose callback turns the stored book into the next one; fields that hold no text
 * go through `updateRecord`. Before another text takes the place of a draft, the draft becomes a
 * version, unless the sender is known to have seen it. Most answers about one book are read anew
 * with `wholeRecord` after the change.
 */
import { basename } from "node:path";
import type { AuthorRoutes } from "../answerRequests";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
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
export const bookRoutes = {
  "GET /api/books": ({ author }) => author.books.list(rebuildBook),
  "POST /api/books": ({ author, context }) =>
    receiveForm(context, async (form) => addBook(author, await readUpload(form), bookDataIn(form))),
  "POST /api/books/new-version": ({ author, context }) =>
    receiveForm(context, async (form) => {
      const upload = await readUpload(form);
      const bookId = textOf(bookDataIn(form).id);
      // Read before the change, since the activity compares it with the new record: from three
      // words to one is a delta of -2.
      const before = await author.books.readRecord(bookId);
      const { record } = await author.books.change(bookId, async (book, texts) => {
        const file = await texts.keep(upload.path, upload.sender);
        // The draft has to be among the versions before `withoutDraft` lets go of it.
        const { record, ...kept } = withoutDraft(await saveDraftAsCheckpoint(book, texts));
        // What was told of the old pages says nothing of the new ones.
        const { pagesAnalysisComplete: _, ...rest } = record;
        return published({ ...kept, record: rest }, { ...upload, file, source: "import" });
      });
      await recordNewVersion(author, before, record);
      return wholeRecord(author.books, bookId);
    }),
  "GET /api/books/:bookId": async ({ author: { books }, bookId }) => {
    // Even a plain look may mend the book, so the record is read only afterwards and brings the
    // notice along. A whole text leaves the book as it was.
    await books.change(bookId, withWholeText);
    return wholeRecord(books, bookId);
  },
  "PUT /api/books/:bookId": async ({ author: { books }, bookId, context }) => {
    // An id or a version number in the body has no effect, since `authorsFields` doesn't pass them
    // on.
    const changes = authorsFields(await jsonBody(context));
    await books.updateRecord(bookId, (record) => ({ ...record, ...changes }));
    return wholeRecord(books, bookId);
  },
  "DELETE /api/books/:bookId": async ({ author, bookId }) => {
    await author.books.remove(bookId);
    return { deleted: true };
  },
  "GET /api/books/:bookId/docx": async ({ author: { books }, bookId, context }) => {
    const { record } = await books.change(bookId, withWholeText);
    return books.withText(bookId, async (path) => {
      // Made from the name of the file, not from its bytes. The page sends it back as `replaces`
      // with its next draft.
      const etag = etagOf(basename(path));
      context.header("ETag", etag);
      if (context.req.header("If-None-Match") === etag) return context.body(null, 304);
      return sendDocx(context, path, record.fileName ?? "manuscript.docx");
    });
  },
  "PUT /api/books/:bookId/draft": ({ author, bookId, context }) =>
    receiveForm(context, async (form) => {
      // Measured before the book is touched: a draft that is cut off leaves the earlier text in
      // place.
      const { digest, wordCount } = await measureApart(form.path).catch((cause: Error) => {
        // Not refused for good: the page sends the draft again, and says so to the author.
        throw new Refusal(503, `The draft can't be kept: ${cause.message}.`, { cause });
      });
      const { replaces } = form.fields;
      const sender = senderIn(form);
      const next = await author.books.change(bookId, async (book, texts) => {
        // Another window may have saved the draft. Of the sender's own, only the answer was lost.
        const file = currentFile(book);
        // The name of a file holds its sender. One who saves twice with the same old tag, because
        // the first answer got lost, is recognised here and makes no version.
        const isOwn = sender !== undefined && file.includes(sender);
        const isKnown = replaces === undefined || replaces === etagOf(file) || isOwn;
        const kept = isKnown ? book : await saveDraftAsCheckpoint(book, texts);
        // A text equal to the published one is no draft, so its file isn't kept and an earlier
        // draft ends.
        return isPublished(kept, digest)
          ? withoutDraft(kept)
          : withDraft(kept, { file: await texts.keep(form.path, sender), wordCount });
      });
      const { draftUpdatedAt } = next.record;
      // The sender needs the new tag for the next draft; with the old one, only the sender's name
      // in the file would tell that the draft is known.
      return { draftUpdatedAt, etag: etagOf(currentFile(next)) };
    }),
  "DELETE /api/books/:bookId/draft": async ({ author, bookId }) => {
    // The discarded text stays among the versions, and the published one is current again.
    await author.books.change(bookId, async (book, texts) =>
      withoutDraft(await saveDraftAsCheckpoint(book, texts)),
    );
    return { discarded: true };
  },
} satisfies Partial<AuthorRoutes>;
