/*
 * Reads the book's text, has it printed and sends the PDF under the manuscript's name.
 */
import { readFile } from "node:fs/promises";
import type { AuthorRoutes } from "../answerRequests";
import { sendPdf } from "../books/sendFile";
import { Refusal } from "../Refusal";
import { type PrintAddress, printBook } from "./printBook";

/** The text that the author works on, as a PDF. */
export const pdfRoutes = (printWithoutBrowser?: PrintAddress) =>
  ({
    "GET /api/books/:bookId/export/pdf": async ({ author: { books }, bookId, context }) => {
      const { fileName = "manuscript.docx" } = await books.readRecord(bookId);
      const docx = await books.withText(bookId, (path) => readFile(path));
      const pdf = await printBook(docx, printWithoutBrowser).catch((cause) => {
        // A Refusal keeps its own status and words, such as the 503 for a missing browser; other
        // failures become a 500 with their reason.
        if (cause instanceof Refusal) throw cause;
        const reason = cause instanceof Error ? cause.message : String(cause);
        throw new Refusal(500, `The PDF could not be made: ${reason}`, { cause });
      });
      // Both "Bells.docx" and "Bells" become "Bells.pdf".
      return sendPdf(context, pdf, fileName.replace(/(\.docx)?$/i, ".pdf"));
    },
  }) satisfies Partial<AuthorRoutes>;
