import { Hono } from "hono";
import { ANALYSIS_KEYS, type AnalysisOptions } from "../../src/services/records/analysisOptions";
import { formOf, readUpload } from "../books/upload";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import type { ServiceEnv } from "../serviceEnv";
import { AnalysisRuns } from "./AnalysisRuns";
import { canTellAnyOf } from "./keepResults";

/** Starting analyses, and asking how far they are. */
export function runRoutes(): Hono<ServiceEnv> {
  const runs = new AnalysisRuns();
  return new Hono<ServiceEnv>()
    .post("/api/books/:bookId/analyze-manuscript", async (context) => {
      const form = await formOf(context);
      const options = optionsIn(form);
      if (!canTellAnyOf(options)) {
        throw new Refusal(
          400,
          "These analyses need the online service. Choose one that counts, such as pacing or characters.",
        );
      }
      const { docx } = await readUpload(form);
      await runs.start(context.var.author, { bookId: context.req.param("bookId"), docx, options });
      return context.json({ status: "accepted" });
    })
    .get("/api/books/:bookId/status", async (context) =>
      context.json(await runs.statusOfBook(context.var.author, context.req.param("bookId"))),
    )
    .post("/api/analyze-batch/start", async (context) => {
      const { author } = context.var;
      const bookId = textOf((await jsonBody(context)).bookId);
      const { docx } = await author.books.readText(bookId);
      return context.json({ jobId: await runs.start(author, { bookId, docx }) });
    })
    .get("/api/analyze-batch/status/:jobId", (context) =>
      context.json(runs.statusOfRun(context.var.author, context.req.param("jobId"))),
    );
}

function optionsIn(form: FormData): Partial<AnalysisOptions> {
  let sent: unknown;
  try {
    sent = JSON.parse(String(form.get("analysisOptions")));
  } catch {
    throw new Refusal(400, "The request doesn't say which analyses to make.");
  }
  const wanted = new Map(Object.entries(sent ?? {}));
  return Object.fromEntries(ANALYSIS_KEYS.map((key) => [key, wanted.get(key) === true]));
}
