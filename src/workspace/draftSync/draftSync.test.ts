/*
 * Drives the draft sync module through whole stories, with a fake service behind `fetch`, a fake
 * IndexedDB and a clock that moves only in `pass`. A test changes `text` through `type` or `show`,
 * which also report the edit, or directly, as when the editor has reported nothing yet. Uploads
 * end in `answer`, which logs them in `uploads` and updates `service`; `readCopy` rebuilds what
 * the safety copy holds. `beforeEach` binds book "b" after the stubs are in place, and `afterEach`
 * lets its uploads run out before it takes them away.
 */
import "fake-indexeddb/auto";
import { forceCloseDatabase } from "fake-indexeddb";
import type { Node } from "prosemirror-model";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { schema } from "../../editor/schema/schema";
import { getManuscriptFile } from "../../services/endpoints/manuscripts";
import {
  destroyDraftSync,
  flushDraftSync,
  getDraftSyncState,
  initDraftSync,
  leaveDraftSync,
  notifyEdited,
  trackUpload,
  uploadDraftNow,
} from "./draftSync";
import { holdClosingWindow } from "./holdClosingWindow";
import { findSafetyCopies, forgetSafetyCopy } from "./safetyCopies";
import { applyChanges } from "./textChanges";

const WHOLE_TEXT = "One.\nTwo.";

/** The service, as far as a draft needs it. It can be slow, and answer with failures. */
const service = { draft: "", versions: [] as string[], status: 200, delayMs: 0 };
/** The drafts that reached the service, each with its second since the book was opened. */
let uploads: string[] = [];
/** The client itself tries a second time after half a second. */
let lastUploadAt = 0;
/**
 * Fake time of the last `open`: the seconds in `uploads` and in `passUntil` count from here.
 */
let openedAt = 0;
/** The text on the screen. */
let text = "";
/** How long it takes to write it as DOCX. */
let writingMs = 0;

beforeEach(() => {
  // The database works with the real `setImmediate`.
  vi.useFakeTimers({
    toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "Date", "performance"],
  });
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("fetch", answer);
  for (const channel of ["debug", "warn", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  Object.assign(service, { draft: "", versions: [], status: 200, delayMs: 0 });
  writingMs = 0;
  // Comes last, since binding adds a listener to the stubbed `window` and `openedAt` must be read
  // from the fake clock.
  open("");
});

afterEach(async () => {
  // A book that is bound again at once would still have its edits.
  open("", false, "another");
  // From here `previous` can no longer be a draft of "b", so the next `open("")` finds no old
  // edits to take over.
  destroyDraftSync();
  // Uploads under way end while `fetch` and the timers are still fake; otherwise they would reach
  // into the next test.
  await pass(30);
  await forgetSafetyCopy("b");
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * What can happen in the table below. An event that has no entry here is typed as letters.
 */
const EVENTS = new Map<string, () => unknown>([
  ["flush", flushDraftSync],
  ["online", () => window.dispatchEvent(new Event("online"))],
  ["works", () => Object.assign(service, { status: 200 })],
  ["fails", () => Object.assign(service, { status: 500 })],
  ["has no such book", () => Object.assign(service, { status: 404 })],
  ["signs out", () => Object.assign(service, { status: 401 })],
  ["disk is full", () => fillDisk()],
  ["disk is silent", () => silenceDisk()],
  ["is slow", () => Object.assign(service, { delayMs: 8000 })],
]);

// Each row has its events with their seconds, the uploads as "second text", and the last status.
// The first row types at 1, 15 and 34: the gaps of 14 and 19 seconds are too short, so the only
// upload comes at 34 + 20 = 54. With a full disk the 20 seconds count from the first unsent edit,
// hence 1 + 20 = 21. A slow service logs an upload when it answers, so one that starts at 21 shows
// as 29.
test.each<[string, [number, string][], string[], string]>([
  [
    "waits for a pause",
    [
      [1, "a"],
      [15, "b"],
      [34, "c"],
    ],
    ["54 abc"],
    "synced",
  ],
  [
    "waits for none where the disk takes no copy",
    [
      [0, "disk is full"],
      [1, "a"],
      [15, "b"],
      [34, "c"],
    ],
    ["21 ab", "54 abc"],
    "synced",
  ],
  [
    "waits for no answer that never comes from the disk",
    [
      [0, "disk is silent"],
      [1, "a"],
    ],
    ["21 a"],
    "synced",
  ],
  [
    "is not repeated",
    [
      [1, "a"],
      [40, "flush"],
      [50, "online"],
    ],
    ["21 a"],
    "synced",
  ],
  [
    "goes up at once when asked",
    [
      [1, "a"],
      [5, "flush"],
    ],
    ["5 a"],
    "synced",
  ],
  [
    "goes up when the network returns",
    [
      [1, "a"],
      [5, "online"],
    ],
    ["5 a"],
    "synced",
  ],
  [
    "is tried again after longer and longer times",
    [
      [0, "fails"],
      [1, "a"],
      [1000, "works"],
    ],
    ["21 a", "36 a", "82 a", "202 a", "503 a", "803 a", "1104 a"],
    "synced",
  ],
  [
    "waits for a pause again when the author writes before the next attempt",
    [
      [0, "fails"],
      [1, "a"],
      [30, "b"],
      [60, "works"],
    ],
    ["21 a", "50 ab", "65 ab"],
    "synced",
  ],
  [
    "takes along what is written meanwhile",
    [
      [0, "is slow"],
      [1, "a"],
      [25, "b"],
    ],
    ["29 a", "57 ab"],
    "synced",
  ],
  [
    "waits for its copy on this machine",
    [
      [0, "disk is silent"],
      [1, "a"],
      [1, "flush"],
    ],
    ["4 a"],
    "synced",
  ],
  [
    "is tried again after a refusal",
    [
      [0, "has no such book"],
      [1, "a"],
      [30, "works"],
    ],
    ["21 a", "36 a"],
    "synced",
  ],
  [
    "is not sent again without a session",
    [
      [0, "signs out"],
      [1, "a"],
      [30, "b"],
      [40, "works"],
      [50, "flush"],
    ],
    ["21 a"],
    "disabled",
  ],
])("a draft %s", async (_name, events, expected, status) => {
  for (const [second, event] of events) {
    await passUntil(second);
    // Looked up at its second, not before, so that each event meets the state that the earlier
    // ones left.
    (EVENTS.get(event) ?? (() => type(event)))();
  }
  // Long enough for the last attempt of the longest row: its last event is at 1000, and the upload
  // that succeeds comes at 1104.
  await pass(200);
  expect(uploads).toEqual(expected);
  expect(getDraftSyncState().status).toBe(status);
});

test.each([
  ["quick", 0],
  ["slow", 2500],
])(
  "an author who never pauses has a copy that lacks 2 seconds at most, of which most is written once, also to a %s disk",
  async (_speed, delayMs) => {
    const put = slowDisk(delayMs);
    // Set without `notifyEdited`: the draft can learn of these letters only by asking
    // `hasUnreportedEdits` and `readText`.
    text = "A chapter.\n";
    for (let second = 0; second < 90; second += 1) {
      text += "x"; // the editor reports nothing either
      await pass(1);
    }
    expect(uploads).toEqual([]);
    // Of 90 letters, one a second, the last two may be missing: 90 - 2 = 88.
    expect(await readCopy()).toMatch(/x{88}/);
    // A whole DOCX is stored as a Blob. One such write in 90 seconds means that the later letters
    // were stored as changes to it.
    expect(put.mock.calls.filter(([value]) => value instanceof Blob)).toHaveLength(1);
  },
);

test("where only the DOCX is to be had, copies are whole, also while the author never pauses", async () => {
  // Binds the same book without `readText`, `findOpened` and `hasUnreportedEdits`. The text is
  // then to be had only from `serialize`, and each letter has to be reported.
  initDraftSync({ bookId: "b", token: "token", serialize: async () => encode(text) });
  for (let second = 0; second < 30; second += 1) {
    text += "x";
    notifyEdited();
    await pass(1);
  }
  expect(uploads).toEqual([]);
  expect(await readCopy()).toMatch(/x{28}/);
});

test.each([
  ["clears the browser's data", clearData],
  ["sets the clock back", () => vi.setSystemTime(Date.now() - 3_600_000)],
])("an author who %s while writing loses no more than 2 seconds either", async (_what, act) => {
  // The spy lets calls through. It is there for its `contexts`, whose last entry is the database
  // connection used most recently, which `clearData` needs.
  const openDatabase = vi.spyOn(IDBDatabase.prototype, "transaction");
  for (let second = 1; second <= 18; second += 1) {
    text += "x";
    await pass(1);
    // Strikes after the 9th and the 18th letter. The second time only one more second follows, in
    // which at least 16 of 18 letters must be in a copy again.
    if (second % 9 === 0) act(openDatabase.mock.contexts.at(-1)!);
  }
  await pass(1);
  expect(await readCopy()).toMatch(/x{16}/);
});

test.each([
  ["was opened", WHOLE_TEXT, [""]],
  ["was written here", "", [WHOLE_TEXT, ""]],
])("a text that %s is safe at once when the author undoes that he has cut it", async (...given) => {
  const [, opened, edits] = given;
  open(opened);
  for (const edited of edits) {
    show(edited);
    // Each state reaches the service before the next edit, so the text that comes back below is
    // one that was replaced long ago.
    await pass(30);
    expect(service.draft).toBe(edited);
  }
  // A new DOCX would take 9 seconds. The copy is read after half a second, so it has to rest on
  // bytes that were there before.
  writingMs = 9000;
  show(WHOLE_TEXT);
  await pass(0.5);
  expect(await readCopy()).toBe(WHOLE_TEXT);
});

test("what is typed during an upload follows when the book is left, and opening it again waits for that", async () => {
  service.delayMs = 8000;
  type("a");
  await pass(21);
  // The upload of "a" started at 20 and is answered at 28. This letter comes in between and is not
  // reported, so leaving has to read the document itself.
  text += "b";
  void leaveDraftSync();
  destroyDraftSync();
  // Anything that reads the document after `leaveDraftSync` has returned would upload this text
  // instead of "ab".
  text = "another book";
  const reopened = getManuscriptFile("b", "token");
  // Room for the rest of the first upload, 7 seconds, then 8 for "ab" and 8 for the reading: 23 in
  // all.
  await pass(30);
  expect(await (await reopened).text()).toBe("ab");
  expect(await readCopy()).toBeNull();
});

test("a page that is closed before its text is written leaves the last letters in the copy", async () => {
  open("A chapter.\nThe last");
  await pass(2);
  // From here a DOCX takes 5 seconds, and the clock stands still until the copy is read. The last
  // letters can therefore only arrive as changes.
  writingMs = 5000;
  type(" words");
  void leaveDraftSync();
  expect(await readCopy()).toBe(text);
});

test.each([
  ["is refused", 403],
  ["fails", 500],
])(
  "a text whose upload %s opens from its copy, and replaces none that is not kept",
  async (_what, status) => {
    Object.assign(service, { draft: "from elsewhere", status });
    type("a");
    await pass(30);
    type("b");
    // Awaited only after `pass`: the client's second try waits for a timer, and no timer fires
    // unless time is passed.
    const left = leaveDraftSync();
    destroyDraftSync();
    await pass(2);
    await left;
    expect(await readCopy()).toBe("ab");

    service.status = 200;
    open("ab", true);
    // `isRecovered` makes the binding itself count as an edit, so the text waits for upload
    // although nobody has typed.
    expect(getDraftSyncState().status).toBe("pending");
    await pass(30);
    // The draft from elsewhere has become a version before "ab" took its place.
    expect(service).toMatchObject({ draft: "ab", versions: ["from elsewhere"] });
    expect(await readCopy()).toBeNull();
  },
);

test("words that are saved nowhere are told, and copied when the disk has room again", async () => {
  const full = fillDisk();
  service.status = 500;
  type("a");
  await pass(30);
  expect(getDraftSyncState()).toMatchObject({ status: "retry", isCopyMissing: true });
  full.mockRestore();
  // Reaches second 50. The attempt at about 35 has failed and the next is not yet due, so the
  // status stays "retry" while the copy is made.
  await pass(20);
  expect(getDraftSyncState()).toMatchObject({ status: "retry", isCopyMissing: false });
  expect(await readCopy()).toBe("a");
});

test("whenever the machine stops, all but the last 2 seconds can be had again", async () => {
  let chance = 1;
  // A generator with a fixed start, so each run takes the same steps and a failure can be
  // repeated. The first call gives 48271, and 48271 % 40 = 31, an event that does nothing; the
  // second gives 182605794, whose rest by 4 is 2, so 3 seconds pass.
  const random = (below: number) => {
    chance = (chance * 48_271) % 2_147_483_647;
    return chance % below;
  };
  /** When each letter was typed. */
  const times: number[] = [];
  for (let step = 0; step < 3000; step += 1) {
    const event = random(40);
    if (event < 20) {
      times.push(Date.now());
      type(random(9) ? "x" : "\n");
    }
    if (event === 20) service.status = [200, 200, 500, 403][random(4)]!;
    if (event === 21) service.delayMs = random(15) * 1000;
    if (event === 22) flushDraftSync();
    if (event === 23) {
      void leaveDraftSync();
      service.status = 200;
      // Longer than any delay drawn above, which is 14 seconds at most. After it not even the last
      // letter may be missing.
      await pass(60);
      const copy = await readCopy();
      const found = copy ?? service.draft;
      expect(found).toBe(text);
      // Goes on with what was found, marked as recovered only if it came from a copy. `times` is
      // kept, as the text grows on through all openings.
      open(found, copy !== null);
    }
    await pass([0.5, 0.5, 3, 25][random(4)]!);
    const found = (await readCopy()) ?? service.draft;
    // Each entry of `times` stands for one character, line breaks included, so the length can be
    // compared with the number of letters older than 2 seconds.
    expect(found.length).toBeGreaterThanOrEqual(
      times.filter((time) => time < Date.now() - 2000).length,
    );
  }
});

test.each([
  ["at once without new text", "", 0, 0],
  ["when the text is uploaded", "a", 500, 1],
  ["after 3 seconds at the latest", "a", 8000, 3],
])("a window closes %s", async (_when, letters, delayMs, seconds) => {
  service.delayMs = delayMs;
  if (letters) type(letters);
  const stopHolding = holdClosingWindow();
  const start = Date.now();
  // The shell asks again and again.
  while (!window.dispatchEvent(new Event("beforeunload", { cancelable: true }))) await pass(0.5);
  stopHolding();
  // Asks are half a second apart, within the second that counts as one closing. With 8 seconds of
  // delay the asks go on to 3.0, where a copy is enough.
  expect(Math.round((Date.now() - start) / 1000)).toBe(seconds);
  expect((await readCopy()) ?? service.draft).toBe(letters);
});

test.each([
  ["fails", 500],
  ["is refused", 403],
])("a window stays while the upload %s and the disk is full", async (_what, status) => {
  const full = fillDisk();
  service.status = status;
  type("a");
  const stopHolding = holdClosingWindow();
  const mayClose = () => window.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  // Asks exactly one second apart still belong to one closing. From the fourth on the hold has
  // lasted 3 seconds, and only the missing copy keeps the window open.
  for (let second = 0; second < 10; second += 1) {
    expect(mayClose()).toBe(false);
    await pass(1);
  }
  // The author goes back to the shelf: who opens the book again has all words.
  void leaveDraftSync();
  destroyDraftSync();
  await pass(2);
  // `put` still throws, so these words come from somewhere other than the database. That does not
  // outlast the window, which is why it still may not close.
  expect(await readCopy()).toBe("a");
  expect(mayClose()).toBe(false);
  full.mockRestore();
  // Asking is what calls `keepAgain`, which can write now that `put` works.
  mayClose();
  await pass(1);
  // The pause after the loop began a new closing, so 3 seconds are not over. The window may go
  // because no book is bound or leaving and the copies are kept.
  expect(mayClose()).toBe(true);
  stopHolding();
  expect(await readCopy()).toBe("a");
});

test("a book that is bound again, with a new token, keeps its edits", async () => {
  type("a");
  await pass(5);
  // Binding "b" again finds the unfinished draft of the same book and notes an edit for the new
  // one.
  open(text);
  await pass(30);
  expect(service.draft).toBe("a");
});

test("a late answer belongs to the book that asked", async () => {
  Object.assign(service, { delayMs: 8000, status: 403 });
  type("a");
  await pass(21);
  open("", false, "another");
  // The refusal for "b" arrives at about 28, while "another" is bound, and must not change its
  // state.
  await pass(30);
  expect(getDraftSyncState().status).toBe("idle");
});

test("an upload by other means counts", async () => {
  type("a");
  // Covers the text as it is now. The "b" typed before `confirm` is not part of it and goes up 20
  // seconds after it was typed, at 5 + 20 = 25.
  const confirm = trackUpload();
  await pass(5);
  type("b");
  confirm();
  expect(getDraftSyncState()).toMatchObject({ status: "pending", lastSyncedAt: Date.now() });
  await pass(30);
  expect(uploads).toEqual(["25 ab"]);
});

test("an upload that the author asked for tells its failure", async () => {
  service.status = 500;
  const uploaded = uploadDraftNow();
  // The expectation is attached before time passes, so the rejection has a handler when it comes.
  const failed = expect(uploaded).rejects.toThrow("API Error");
  await pass(2);
  await failed;
});

function open(content: string, isRecovered = false, bookId = "b") {
  text = content;
  uploads = [];
  lastUploadAt = 0;
  openedAt = Date.now();
  initDraftSync({
    bookId,
    token: "token",
    // Takes the text at the call and only then waits, so letters typed meanwhile are not in the
    // result.
    serialize: async () => {
      const docx = encode(text);
      if (writingMs) await new Promise((resolve) => setTimeout(resolve, writingMs));
      return docx;
    },
    isRecovered,
    readText: () => shownAs(text),
    // Stays with the text as opened, while `readText` follows the screen.
    findOpened: () => ({ docx: encode(content), shown: shownAs(content) }),
    hasUnreportedEdits: () => text !== reported,
  });
  // An opened text counts as reported; otherwise a book that nobody has touched could seem edited.
  reported = content;
}

/**
 * A DOCX is just the UTF-8 bytes of the text here, which `answer` and `readCopy` can read back.
 */
const encode = (content: string) => new TextEncoder().encode(content).buffer;

/** The text that the editor has reported. */
let reported = "";

const type = (letters: string) => show(text + letters);

function show(content: string) {
  text = content;
  reported = content;
  notifyEdited();
}

async function answer(url: string, { method = "GET", body }: RequestInit = {}): Promise<Response> {
  const sent = body instanceof FormData ? await (body.get("file") as File).text() : undefined;
  // Fixed when the request arrives: a later change of `service` does not touch an answer under
  // way.
  const { status, delayMs } = service;
  if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
  const now = Date.now();
  // The client's own second try comes within the second and is not logged, so one failed attempt
  // shows once in `uploads`. Failures are logged too, as the status is looked at later.
  const isSecondTry = now - lastUploadAt < 1000;
  if (method === "PUT") {
    if (!isSecondTry) uploads.push(`${Math.floor((now - openedAt) / 1000)} ${sent}`);
    lastUploadAt = now;
  }
  if (status !== 200) return new Response("{}", { status });
  if (url.endsWith("/versions")) service.versions.push(service.draft);
  if (sent !== undefined) service.draft = sent;
  return new Response(method === "GET" ? service.draft : "{}");
}

function clearData(database: object) {
  // Closed first, because deleting a database waits for its open connections.
  forceCloseDatabase(database as typeof IDBDatabase);
  indexedDB.deleteDatabase((database as IDBDatabase).name);
}

const fillDisk = () =>
  vi.spyOn(IDBObjectStore.prototype, "put").mockImplementation(() => {
    throw new DOMException("Full", "QuotaExceededError");
  });

/** A whole text takes so long. */
function slowDisk(delayMs: number) {
  // Taken before the spy replaces it, or the mock would call itself.
  const { put } = IDBObjectStore.prototype;
  return vi.spyOn(IDBObjectStore.prototype, "put").mockImplementation(function (
    this: IDBObjectStore,
    ...given
  ) {
    // The write itself starts at once; only the news of it is late, as a promise in place of the
    // request.
    const request = put.apply(this, given);
    if (!delayMs || !(given[0] instanceof Blob)) return request;
    return new Promise((resolve) => setTimeout(resolve, delayMs)) as never;
  });
}

/**
 * Stores nothing and never settles, so whoever waits for it goes on only by a time limit of its
 * own.
 */
const silenceDisk = () =>
  vi.spyOn(IDBObjectStore.prototype, "put").mockReturnValue(new Promise(() => {}) as never);

/**
 * Null if there is no copy. Otherwise the stored DOCX with its changes applied, one line for each
 * block, which reverses the split in `showText`.
 */
async function readCopy(): Promise<string | null> {
  const [copy] = await findSafetyCopies("b");
  if (!copy) return null;
  const written = showText(await new Response(copy.docx).text());
  const { children } = copy.changes ? applyChanges(written, copy.changes) : written;
  return children.map((block) => block.textContent).join("\n");
}

const shownAs = (content: string) => ({
  doc: showText(content),
  editsBesideText: 0,
  isBeginning: false,
});

/** Like the editor it keeps the blocks that stay the same. */
function showText(content: string): Node {
  const blocks = content.split("\n").map((line, index) => {
    // Same place and same line give the same node object. From "One.\nTwo." to "One.\nTwo!" the
    // block "0 One." is reused and only "1 Two!" is new.
    const name = `${index} ${line}`;
    const block =
      shownBlocks.get(name) ?? schema.node("paragraph", {}, line ? schema.text(line) : []);
    shownBlocks.set(name, block);
    return block;
  });
  return schema.node("doc", null, blocks);
}
const shownBlocks = new Map<string, Node>();

/**
 * For a second that has already come this passes no time, so two events can share one.
 */
const passUntil = (second: number) => pass(second - (Date.now() - openedAt) / 1000);

/** Lets time pass, and the database do its work meanwhile. */
async function pass(seconds: number) {
  // Half a second at a time, so that the database can answer between timers. In one long jump,
  // timers would fire before the writes they depend on were done.
  for (let step = 0; step < seconds * 2; step += 1) {
    await vi.advanceTimersByTimeAsync(500);
    for (let turn = 0; turn < 10; turn += 1) await new Promise((resolve) => setImmediate(resolve));
  }
}
