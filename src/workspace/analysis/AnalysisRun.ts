import { Subscribable } from "../../editor/state/history/Subscribable";
import { pause } from "../../model/pause";
import { failureText } from "../../screens/failureText";
import { makeDocxFile } from "../../services/docxFile";
import {
  analyzeManuscript,
  getBatchAnalysisStatus,
  getBookStatus,
  startBatchAnalysis,
} from "../../services/endpoints/analysis";
import { createNewVersion, getBookById } from "../../services/endpoints/books";
import type { AnalysisOptions } from "../../services/records/analysisOptions";
import type { BatchJobStatus, BookStatus } from "../../services/records/analysisStatus";
import type { BookRecord } from "../../services/records/bookRecord";
import { DEFAULT_USER_SETTINGS } from "../../services/records/userSettings";
import { trackUpload } from "../draftSync/draftSync";
import type { OpenBook } from "../editing/OpenBook";
import type { AuthorSession } from "../editing/screenParts";
import { defaultSelections } from "./cost/analysisChoices";
import { loadStoredSelections, saveStoredSelections } from "./cost/storedSelections";

const DEFAULT_CRITIC_ID = "tessun-general";
const DEFAULT_GENRE = "General Fiction";
const NOT_STARTED = "Failed to start analysis.";
const BATCH_POLL_MS = 2000;
const POLL_MS = 4000;

interface AnalysisRunState {
  readonly analysisSelections: AnalysisOptions;
  /** "choosing" while the author is asked what to run and what it may cost. */
  readonly phase: "idle" | "choosing" | "running" | "complete";
  /** The author writes on while it runs. */
  readonly isInBackground: boolean;
  /** Milliseconds since 1970. */
  readonly startedAt: number;
  readonly totalDurationSeconds?: number;
  /** What the last run was asked for. */
  readonly options?: AnalysisOptions;
}

/** The runs for which the service still has to be asked for something. */
const starting = new Map<AnalysisRun, Promise<void>>();

/** To be awaited before the page goes. The service then goes on alone. */
export async function handOverAnalyses(): Promise<void> {
  for (const run of starting.keys()) run.isPageLeft = true;
  await Promise.allSettled(starting.values());
}

/** The service's analysis of one open book: from the choice of what is analysed to the results. */
export class AnalysisRun extends Subscribable<AnalysisRunState> {
  /** May be renewed while a run is under way. */
  session: AuthorSession;
  isPageLeft = false;
  readonly #openBook: OpenBook;

  constructor(openBook: OpenBook, session: AuthorSession) {
    super({
      analysisSelections: { ...defaultSelections(), ...loadStoredSelections() },
      phase: "idle",
      isInBackground: false,
      startedAt: 0,
    });
    this.#openBook = openBook;
    this.session = session;
  }

  handleRunAnalysis = () => {
    const isRunning = this.snapshot.phase === "running";
    if (!isRunning && this.session.user.tokens !== 0) this.#set({ phase: "choosing" });
  };

  /** Also remembered for other books when the author has chosen it one by one. */
  select(analysisSelections: AnalysisOptions, isRemembered = false): void {
    this.#set({ analysisSelections });
    if (isRemembered) saveStoredSelections(analysisSelections);
  }

  keepWriting = () => this.#set({ isInBackground: true });

  /** Puts away the choice or the results. */
  close = () => this.#set({ phase: "idle" });

  handleConfirmAnalysis = async (options: AnalysisOptions) => {
    if (this.snapshot.phase !== "choosing") return;
    const openBook = this.#openBook;
    this.#set({ phase: "running", isInBackground: false, startedAt: Date.now(), options });
    openBook.tell({ status: "Starting analysis…", error: "" });
    const started = this.#start(options);
    starting.set(this, started);
    try {
      await started;
    } catch (failure) {
      this.#set({ phase: "idle" });
      openBook.tell({ status: "", error: failureText(failure, NOT_STARTED) });
    } finally {
      starting.delete(this);
    }
  };

  /** Goes on when the book is closed meanwhile, but then tells nobody. */
  async #start(options: AnalysisOptions): Promise<void> {
    const openBook = this.#openBook;
    const { user } = this.session;
    const { book: shown } = openBook.getSnapshot();
    const criticId = shown.criticId || DEFAULT_CRITIC_ID;
    const { manuscript, book: uploaded } = await this.#uploadEdits();
    const book = uploaded.pagesAnalysisComplete
      ? uploaded
      : await this.#analysePages(uploaded, criticId);
    openBook.tell({ status: "Running Advanced Analysis…" });
    await analyzeManuscript(
      book.id,
      manuscript,
      options,
      criticId,
      shown.genreAnalysis?.genre || DEFAULT_GENRE,
      user.sensitivityLens ?? DEFAULT_USER_SETTINGS.sensitivityLens,
      user.language ?? DEFAULT_USER_SETTINGS.language,
      ...this.#credentials,
      true,
      book.deepAnalysisEnabled ?? false,
      book.criticTone,
      book.criticToneTargets,
    );
    void this.#pollAnalysis(book.id);
  }

  /** What is analysed becomes a version of the book, unless it is one already. */
  async #uploadEdits(): Promise<{ manuscript: File; book: BookRecord }> {
    const openBook = this.#openBook;
    const { book, isDirty, latestDocx } = openBook.getSnapshot();
    const hasEdits = isDirty || openBook.hasUnreportedEdits();
    const isNewest = openBook.rememberText();
    const noteUploaded = trackUpload();
    const written = await openBook.writeDocx().catch((cause: unknown) => {
      throw new Error(NOT_STARTED, { cause });
    });
    const docx = written ?? latestDocx;
    const manuscript = makeDocxFile(docx, book.fileName || "manuscript.docx");
    if (!hasEdits || !openBook.isShown) return { manuscript, book };
    openBook.tell({ status: "Uploading updated manuscript…" });
    const uploaded = await createNewVersion(book, manuscript, ...this.#credentials);
    noteUploaded();
    openBook.noteStored(docx, isNewest());
    openBook.handOver(uploaded);
    return { manuscript, book: uploaded };
  }

  /** Answers the book with its page critiques. */
  async #analysePages(uploaded: BookRecord, criticId: string): Promise<BookRecord> {
    const openBook = this.#openBook;
    const { id } = uploaded;
    openBook.tell({ status: "Running Basic Analysis (page critiques)…" });
    const { jobId } = await startBatchAnalysis(criticId, id, ...this.#credentials);
    for (;;) {
      await pause(BATCH_POLL_MS);
      // Nobody will be there to ask for the rest, which looks at the pages as well.
      if (this.isPageLeft) return uploaded;
      const job = await getBatchAnalysisStatus(jobId, ...this.#credentials);
      if (job.state === "completed") break;
      if (job.state === "failed") throw new Error(job.error || "Basic Analysis failed.");
      openBook.tell({ status: describeJob(job) });
    }
    const book = await getBookById(id, ...this.#credentials);
    openBook.handOver(book);
    return book;
  }

  async #pollAnalysis(bookId: string): Promise<void> {
    const openBook = this.#openBook;
    while (this.snapshot.phase === "running") {
      await pause(POLL_MS);
      if (!openBook.isShown) return;
      try {
        const status = await getBookStatus(bookId, ...this.#credentials);
        if (status.manuscriptAnalysisComplete) await this.#complete(bookId);
        else this.#follow(status);
      } catch (error) {
        console.error("[ManuscriptViewerLite] Poll error:", error);
      }
    }
  }

  #follow({ analysisError, analysisProgress }: BookStatus): void {
    if (analysisError) {
      this.#set({ phase: "idle" });
      this.#openBook.tell({ error: analysisError.message || "Analysis failed." });
    } else if (analysisProgress) {
      const { status, current, total } = analysisProgress;
      const progress = total ? `Analysing… ${current}/${total}` : "Analysing…";
      this.#openBook.tell({ status: status || progress });
    }
  }

  async #complete(bookId: string): Promise<void> {
    const openBook = this.#openBook;
    const fetched = await getBookById(bookId, ...this.#credentials);
    if (!openBook.isShown) return;
    const { file } = openBook.getSnapshot().book;
    const book = { ...fetched, id: bookId, isHydrated: true, file };
    openBook.updateBook(() => book);
    openBook.handOver(book);
    openBook.tell({ status: "Analysis complete." });
    const { startedAt, isInBackground } = this.snapshot;
    this.#set({
      // Nothing covers the text of an author who writes.
      phase: isInBackground ? "idle" : "complete",
      totalDurationSeconds: Math.round((Date.now() - startedAt) / 1000),
    });
  }

  get #credentials() {
    const { token, userEmail } = this.session;
    return [token, userEmail] as const;
  }

  #set(changes: Partial<AnalysisRunState>) {
    this.setSnapshot({ ...this.snapshot, ...changes });
  }
}

const describeJob = ({ processedPages = 0, totalPages }: BatchJobStatus) =>
  `Basic Analysis: page ${processedPages}/${totalPages ?? "?"}…`;
