import "fake-indexeddb/auto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import type { BookRecord } from "../../services/records/bookRecord";
import { OpenBook } from "../editing/OpenBook";
import { AnalysisRun, handOverAnalyses } from "./AnalysisRun";
import { defaultSelections } from "./cost/analysisChoices";

/** What the service answers to each request, the last one again and again. */
let answers: Record<string, unknown[]>;
/**
 * Paths in the order in which they were asked for, so the last one shows how far a run has come.
 */
let requests: string[];
/** The text on the screen; null can't be written as DOCX. */
let text: string | null;

beforeEach(() => {
  // The database works with the real `setImmediate`.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  vi.stubGlobal("fetch", answer);
  for (const channel of ["debug", "info", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  requests = [];
  text = "Once";
  answers = {
    "/api/books/new-version": [{ id: "v2" }],
    "/api/analyze-batch/start": [{ jobId: "j" }],
    "/api/analyze-batch/status/j": [{ state: "running", totalPages: 9 }, { state: "completed" }],
    "/api/books/v2": [{ id: "v2", title: "Analysed" }],
    "/api/books/v2/analyze-manuscript": [{ status: "accepted" }],
    "/api/books/v2/status": [
      { analysisProgress: { current: 2, total: 5 } },
      { manuscriptAnalysisComplete: true },
    ],
  };
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Takes the next answer off the list for this path but leaves the last one in place, so polling
 * may go on for any time. The input must be an absolute address, or `URL` throws.
 */
async function answer(input: string): Promise<Response> {
  const { pathname } = new URL(input);
  requests.push(pathname);
  const [next, ...others] = answers[pathname] ?? [];
  if (others.length > 0) answers[pathname] = others;
  return Response.json(next);
}

function openRun() {
  const handedOver: BookRecord[] = [];
  const openBook = new OpenBook({
    book: { id: "b", title: "Mine" },
    docxBuffer: new ArrayBuffer(1),
    onBookUpdated: (book) => handedOver.push(book),
    onReopen: () => {},
  });
  const editor: Partial<DocxEditorHandle> = {
    getAgent: () => ({}) as ReturnType<DocxEditorHandle["getAgent"]>,
    getEditorRef: () =>
      ({ getState: () => ({ doc: text }) }) as unknown as ReturnType<
        DocxEditorHandle["getEditorRef"]
      >,
    saveAsBlob: async () => (text === null ? null : new Blob([text])),
  };
  openBook.docxEditorRef.current = editor as DocxEditorHandle;
  // The book has an edit before the run starts, as if the author had been writing.
  openBook.noteEdit();
  const session = { token: "t", userEmail: "a@b.c", user: {}, onUserRefresh: () => {} } as const;
  const run = new AnalysisRun(openBook, session);
  const told: string[] = [];
  openBook.subscribe(() => {
    const { status, error } = openBook.getSnapshot();
    const line = error ? `${status}!${error}` : status;
    // A notice that leaves the line unchanged adds nothing, so `told` lists the changes of the
    // line. An error follows its status after "!".
    if (line !== told.at(-1)) told.push(line);
  });
  run.handleRunAnalysis();
  // Not awaited, because the fake clock stands still until the caller runs `pass`.
  void run.handleConfirmAnalysis(defaultSelections());
  return { openBook, run, told, handedOver };
}

/**
 * Goes in half seconds, 60 rounds for 30 seconds. After each one a real `setImmediate` gives the
 * database its turn, which the fake timers alone would not.
 */
async function pass(seconds: number) {
  for (let tick = 0; tick < seconds * 2; tick++) {
    await vi.advanceTimersByTimeAsync(500);
    await new Promise(setImmediate);
  }
}

test("what is on the screen is uploaded, analysed and fetched; what is typed meanwhile stays unsaved", async () => {
  const { openBook, run, told, handedOver } = openRun();
  // Typed after the run began: the size of 4 expected below is that of "Once", while "Once upon"
  // would have 9 bytes.
  text = "Once upon";
  await pass(30);
  expect(told).toEqual([
    "Starting analysis…",
    "Uploading updated manuscript…",
    "Running Basic Analysis (page critiques)…",
    "Basic Analysis: page 0/9…",
    "Running Advanced Analysis…",
    "Analysing… 2/5",
    "Analysis complete.",
  ]);
  // Counts the polls of the whole book alone, as the path of the page job ends in "/j". Two
  // answers were laid out, so polling stops at the complete one.
  expect(requests.filter((path) => path.endsWith("/status"))).toHaveLength(2);
  expect(openBook.getSnapshot()).toMatchObject({
    isDirty: true,
    latestDocx: { size: 4 },
    book: { id: "v2", title: "Analysed", isHydrated: true },
  });
  // The very same object, not just an equal one.
  expect(handedOver.at(-1)).toBe(openBook.getSnapshot().book);
  expect(run.getSnapshot().phase).toBe("complete");
});

test.each<[string, () => void, string]>([
  [
    "a text that can't be written",
    () => {
      text = null;
    },
    "!Failed to start analysis.",
  ],
  [
    "pages that can't be read",
    () => {
      answers["/api/analyze-batch/status/j"] = [{ state: "failed" }];
    },
    "!Basic Analysis failed.",
  ],
  [
    "a whole that can't be read",
    () => {
      answers["/api/books/v2/status"] = [{ analysisError: { message: "Too dark" } }];
    },
    "Running Advanced Analysis…!Too dark",
  ],
])("%s ends the run, and the author is told", async (_what, spoil, expected) => {
  // Comes first, since the text is read as soon as the run starts. A line that begins with "!"
  // means that the status was empty when the error came.
  spoil();
  const { run, told } = openRun();
  await pass(30);
  expect(told.at(-1)).toBe(expected);
  expect(run.getSnapshot().phase).toBe("idle");
});

test("the run of a book that was closed goes on, and the screen hears nothing more of it", async () => {
  const { openBook, handedOver } = openRun();
  await pass(1);
  openBook.isShown = false;
  const known = handedOver.length;
  await pass(30);
  expect(handedOver).toHaveLength(known);
  // The run still gets as far as asking for the second analysis, but no longer polls its status.
  expect(requests.at(-1)).toBe("/api/books/v2/analyze-manuscript");
});

test("before the page goes, the service is asked for all that it still has to do", async () => {
  // The page job never completes here, so the last request below can't come from the run waiting
  // for its end.
  answers["/api/analyze-batch/status/j"] = [{ state: "running", totalPages: 9 }];
  openRun();
  await pass(3);
  const hasLeft = vi.fn();
  void handOverAnalyses().then(hasLeft);
  await pass(3);
  expect(requests.at(-1)).toBe("/api/books/v2/analyze-manuscript");
  expect(hasLeft).toHaveBeenCalled();
});
