import { randomUUID } from "node:crypto";
import { copyFile } from "node:fs/promises";
import type { AnalysisOptions } from "../../src/services/records/analysisOptions";
import type { BatchJobStatus, BookStatus } from "../../src/services/records/analysisStatus";
import { Refusal } from "../Refusal";
import type { Author } from "../store/Author";
import { tryToRemove } from "../store/tryToRemove";
import { TextProcess } from "../TextProcess";
import { STEPS } from "./analyzeText";
import type { StoryEntity } from "./entities/StoryEntity";
import { keepResults } from "./keepResults";

interface RunRequest {
  bookId: string;
  /** Of the text. The run has a copy of its own, and may take longer than the file is there. */
  path: string;
  /** What to tell of the whole manuscript; missing for a look at the single pages. */
  options?: Partial<AnalysisOptions>;
}

interface Run {
  author: Author;
  /** The index of the step that it is at. */
  step: number;
  pageCount?: number;
  state: "running" | "completed" | "failed";
  error?: string;
  canceller: AbortController;
}

/** How the last run of a book ended, or "running": then it is under way, or was cut off. */
type LastRun =
  | { state: "running" }
  | { state: "failed"; message: string }
  | { state: "completed"; finishedAt: number; optionStatus: BookStatus["analysisOptionStatus"] };

/** Far longer than any book takes. */
const PATIENCE_MS = 10 * 60_000;

const INTERRUPTED = "The analysis was interrupted. Please start it again.";
const REPLACED = "A newer analysis of this book has taken over.";

/** The analyses that are under way: of each book one, since a newer one cancels it. */
export class AnalysisRuns {
  readonly #byId = new Map<string, Run>();
  readonly #latestOfBook = new Map<string, Run>();

  /** Answers the id of the run when it has begun. */
  async start(author: Author, request: RunRequest): Promise<string> {
    const { bookId, path } = request;
    const run: Run = { author, step: 0, state: "running", canceller: new AbortController() };
    const running: LastRun = { state: "running" };
    const copy = await author.books.newText();
    try {
      await copyFile(path, copy);
      await author.books.updateSupplement<LastRun>(bookId, "analysisRun", () => running);
    } catch (error) {
      await tryToRemove(copy);
      throw error;
    }
    this.#latestOfBook.get(bookId)?.canceller.abort(new Error(REPLACED));
    this.#latestOfBook.set(bookId, run);
    const id = randomUUID();
    this.#byId.set(id, run);
    void this.#carryOut(run, { ...request, path: copy });
    return id;
  }

  async statusOfBook({ books }: Author, bookId: string): Promise<BookStatus> {
    const { manuscriptAnalysisComplete = false } = await books.readRecord(bookId);
    const run = this.#latestOfBook.get(bookId);
    if (run?.state === "running") {
      const { length: total, [run.step]: status } = STEPS;
      return {
        manuscriptAnalysisComplete: false,
        analysisProgress: { current: run.step + 1, total, status },
      };
    }
    const last = await books.readSupplement<LastRun>(bookId, "analysisRun");
    switch (last?.state) {
      case undefined:
        return { manuscriptAnalysisComplete };
      case "running":
        return { manuscriptAnalysisComplete: false, analysisError: { message: INTERRUPTED } };
      case "failed":
        return { manuscriptAnalysisComplete: false, analysisError: { message: last.message } };
      case "completed":
        return {
          manuscriptAnalysisComplete,
          lastAnalysisRunSummary: { finishedAt: last.finishedAt },
          analysisOptionStatus: last.optionStatus,
        };
    }
  }

  statusOfRun(author: Author, id: string): BatchJobStatus {
    const run = this.#byId.get(id);
    // Ids don't outlive the service.
    if (!run) return { state: "failed", error: INTERRUPTED };
    if (run.author !== author) throw new Refusal(404, "There is no such analysis.");
    const { state, error, step, pageCount } = run;
    const processedPages = pageCount && Math.round((pageCount * step) / STEPS.length);
    return { state, error, processedPages, totalPages: pageCount };
  }

  /** Never throws: what goes wrong is told by the status. */
  async #carryOut(run: Run, { bookId, path, options }: RunRequest) {
    const { books } = run.author;
    const { signal } = run.canceller;
    const texts = new TextProcess();
    try {
      const known = await books.readSupplement<StoryEntity[]>(bookId, "entities");
      const given = (known ?? []).filter(({ isAuthors, isRemoved }) => isAuthors && !isRemoved);
      const names = given.map(({ name }) => name);
      const analysis = await texts.run("analyzeText", [path, names], {
        patienceMs: PATIENCE_MS,
        signal,
        onStep: (step, pageCount) => {
          run.step = step;
          run.pageCount = pageCount;
        },
      });
      signal.throwIfAborted();
      const optionStatus = await keepResults(books, bookId, analysis, options);
      await this.#end(run, bookId, { state: "completed", finishedAt: Date.now(), optionStatus });
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      const isExpected = signal.aborted || error instanceof Refusal;
      if (!isExpected) console.warn(`[analysis] ${bookId} could not be analysed:`, error);
      await this.#end(run, bookId, { state: "failed", message });
    } finally {
      texts.end();
      await tryToRemove(path);
    }
  }

  async #end(run: Run, bookId: string, end: Exclude<LastRun, { state: "running" }>) {
    // The status of the book is the newer run's to tell.
    if (this.#latestOfBook.get(bookId) === run) {
      await run.author.books
        .updateSupplement<LastRun>(bookId, "analysisRun", () => end)
        .catch((error) =>
          console.warn(`[analysis] The end of a run is lost for ${bookId}:`, error),
        );
    }
    run.state = end.state;
    if (end.state === "failed") run.error = end.message;
  }
}
