/*
 * Drives PagewrightShadow on fake time with a made-up engine and editor, both of which count pages
 * from letters. `open` starts the shadow and has to come before `write`, which reports an edit to
 * it; `seconds` then lets timers and promises run. Outcomes are read from `verified`, the last
 * count reported, and `requests`, the kinds of layout the engine has finished.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { schema } from "../../editor/schema/schema";
import { p } from "../../editor/schema/testDocs";
import { PagewrightShadow } from "./PagewrightShadow";
import {
  createDefaultPagewrightConfig,
  type PagewrightConfig,
  type PagewrightLayoutRequest,
} from "./pagewrightRecords";

/** An engine that fills a page with 100 letters of the usual size, and takes `delayMs` for it. */
const engine = { paragraphs: [""], config: createDefaultPagewrightConfig(), delayMs: 20 };
let requests: string[] = [];

/**
 * The kind is noted after the delay, so a layout under way is not yet in `requests`. A request
 * with neither paragraphs nor an edit just gets the count.
 */
async function layOut(request: PagewrightLayoutRequest) {
  await new Promise((resolve) => setTimeout(resolve, engine.delayMs));
  if ("paragraphs" in request) {
    engine.paragraphs = [...request.paragraphs];
    engine.config = request.config;
    requests.push("full");
  } else if ("edit" in request) {
    const { edit } = request;
    // An append has no index and lands at the end; only a replacement takes a paragraph out.
    const index = "paragraphIndex" in edit ? edit.paragraphIndex : engine.paragraphs.length;
    engine.paragraphs.splice(index, edit.type === "replaceParagraph" ? 1 : 0, edit.text);
    requests.push(edit.type);
  }
  const pageCount = countPages(engine.paragraphs, engine.config);
  const times = { initialLayoutMs: 0, editLayoutRenderMs: 0 };
  return { pageCount, ...times, layoutReport: null, renderCommands: [] };
}

const countPages = (paragraphs: readonly string[], config: PagewrightConfig) =>
  Math.ceil((paragraphs.join("").length * config.charWidthPx * config.lineHeightPx) / 12960);

// The editor and what the screen around it shows.
let paragraphs: string[];
let editorLetters: number;
let verified: number | null;
let shadow: PagewrightShadow;

function open(bookId: string) {
  shadow = new PagewrightShadow(bookId, {
    getText: () => ({
      doc: schema.node(
        "doc",
        null,
        paragraphs.map((one) => p({}, one)),
      ),
      root: null,
    }),
    // 1151 letters make 12 pages at 100 a page, as in the engine, but 19 at 63.
    getPageCount: () => Math.ceil(paragraphs.join("").length / editorLetters),
    onPageCount: () => {},
    onVerified: (pageCount) => {
      verified = pageCount;
    },
  });
}

function write(...now: string[]) {
  paragraphs = now;
  shadow.noteEdit();
}

const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

beforeEach(() => {
  vi.useFakeTimers();
  // New for each test, yet kept when a test opens the book again, so that a saved calibration is
  // found.
  const storage = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, text: string) => storage.set(key, text),
  });
  vi.stubGlobal("window", { DesktopBridge: { runPagewrightAddon: layOut } });
  vi.stubGlobal("requestIdleCallback", (run: IdleRequestCallback) =>
    setTimeout(() => run({ didTimeout: false, timeRemaining: () => 50 }), 1),
  );
  engine.delayMs = 20;
  requests = [];
  paragraphs = ["x".repeat(1150), "y"];
  editorLetters = 100;
  verified = null;
});

afterEach(() => {
  shadow.stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("the engine follows the text in the smallest steps", async () => {
  open("novel");
  await seconds(4);
  expect(verified).toBe(12);
  // One paragraph changed, inserted or appended goes out as an edit; the last step alters more
  // than one and needs a full layout.
  for (const now of [
    ["x", "y"],
    ["x", "", "y"],
    ["x", "", "y", "z"],
    ["x", "yz"],
  ]) {
    write(...now);
    await seconds(1);
    // Starts the 2000 ms wait anew; without that, the sync would have run before the check 2.5 s
    // after the first write.
    write(...now);
    expect(verified).toBeNull();
    await seconds(1.5);
    expect(verified, "2 s after the last key").toBeNull();
    await seconds(5);
    expect(engine.paragraphs).toEqual(now);
    expect(verified).toBe(1);
  }
  expect(requests).toEqual([
    "full",
    "replaceParagraph",
    "insertParagraph",
    "appendParagraph",
    "full",
  ]);
});

test("an engine that counts otherwise is calibrated, in the author's pauses, for good", async () => {
  engine.delayMs = 100;
  editorLetters = 63;
  open("novel");
  await seconds(6.3);
  const begun = requests.length;
  expect(begun, "the calibration has begun").toBeGreaterThan(2);
  // Writes 1 s apart never leave the 2 s pause that calibration waits for, so at most the layout
  // under way still finishes.
  for (let key = 0; key < 20; key++) {
    write(...paragraphs);
    await seconds(1);
  }
  expect(requests.length - begun, "while the author writes").toBeLessThan(2);
  await seconds(60);
  // The earlier writes came after the calibration began, so its end verifies nothing; this one
  // brings a new comparison.
  write(...paragraphs);
  await seconds(3);
  expect(verified).toBe(19);

  shadow.stop();
  requests = [];
  open("novel");
  await seconds(10);
  expect([verified, ...requests]).toEqual([19, "full"]);
});

test("a slow engine is left alone, and so is one that fails", async () => {
  // Just over the cutoff of 150 ms: both counts are 12, yet the shadow is disabled and the count
  // stays unverified.
  engine.delayMs = 151;
  open("novel");
  await seconds(5);
  write("x");
  await seconds(10);
  expect([verified, ...requests]).toEqual([null, "full"]);

  shadow.stop();
  vi.stubGlobal("window", {});
  open("novel");
  await seconds(5);
  write("y");
  await seconds(10);
  expect(verified).toBeNull();
});

test("a shell without the engine never gets the book", async () => {
  const runPagewrightAddon = vi.fn(async (_request: unknown) => {
    throw new Error("Pagewright native addon not found.");
  });
  vi.stubGlobal("window", { DesktopBridge: { runPagewrightAddon } });
  open("novel");
  await seconds(5);
  write("y");
  await seconds(10);
  // The failed probe ends the preload, and without a baseline the later write schedules nothing.
  expect(runPagewrightAddon.mock.calls).toEqual([[{ firstPage: 0, pageCount: 1 }]]);
});

test("with the book the engine's work for it ends", async () => {
  engine.delayMs = 100;
  editorLetters = 63;
  // The first moment falls just after the preload starts at 3 s, the second within the
  // calibration.
  for (const moment of [3.05, 6.3]) {
    requests = [];
    open("novel");
    await seconds(moment);
    shadow.stop();
    const sent = requests.length;
    // Neither 12 nor 19, so a late report from the stopped shadow would show.
    verified = 7; // of the next book
    await seconds(10);
    expect(verified).toBe(7);
    expect(requests.length - sent, "all but the layout that was under way").toBeLessThan(2);
  }
});
