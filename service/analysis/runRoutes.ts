/*
 * Gives the table of routes that start analyses and report on them. One route takes an uploaded
 * manuscript with chosen options, the other uses the text already kept for a book. All four
 * handlers share one `AnalysisRuns`, so a status is asked of the same object that started the run.
 */
import { ANALYSIS_KEYS, type AnalysisOptions } from "../../src/services/records/analysisOptions";
import type { AuthorRoutes } from "../answerRequests";
import type { Form } from "../books/unpackForm";
import { readUpload, receiveForm } from "../books/upload";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import { AnalysisRuns } from "./AnalysisRuns";
import { canTellAnyOf } from "./keepResults";

/** Starting analyses, and asking how far they are. */
export function runRoutes() {
  const runs = new AnalysisRuns();
  return {
    "POST /api/books/:bookId/analyze-manuscript": ({ author, bookId, context }) =>
      receiveForm(context, async (form) => {
        const options = optionsIn(form);
        // Refused before the upload is read, so that a choice that can't be served starts no run.
        if (!canTellAnyOf(options)) {
          throw new Refusal(
            400,
            "These analyses need the online service. Choose one that counts, such as pacing or characters.",
          );
        }
        const { path } = await readUpload(form);
        await runs.start(author, { bookId, path, options });
        return { status: "accepted" };
      }),
    "GET /api/books/:bookId/status": ({ author, bookId }) => runs.statusOfBook(author, bookId),
    "POST /api/analyze-batch/start": async ({ author, context }) => {
      const bookId = textOf((await jsonBody(context)).bookId);
      const start = (path: string) => runs.start(author, { bookId, path });
      return { jobId: await author.books.withText(bookId, start) };
    },
    "GET /api/analyze-batch/status/:jobId": ({ author, jobId }) => runs.statusOfRun(author, jobId),
  } satisfies Partial<AuthorRoutes>;
}

function optionsIn({ fields }: Form): Partial<AnalysisOptions> {
  let sent: unknown;
  try {
    sent = JSON.parse(fields.analysisOptions ?? "");
  } catch {
    throw new Refusal(400, "The request doesn't say which analyses to make.");
  }
  // JSON `null` becomes an empty object here. Only a real `true` chooses an analysis: `{"pacing":
  // "true"}` doesn't, and keys outside `ANALYSIS_KEYS` are dropped.
  const wanted = new Map(Object.entries(sent ?? {}));
  return Object.fromEntries(ANALYSIS_KEYS.map((key) => [key, wanted.get(key) === true]));
}
