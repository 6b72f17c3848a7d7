/*
 * Runs the endpoints against a local service whose answers each test sets, with the real cache on
 * an in-memory IndexedDB. `willAnswer` queues answers in the order in which requests will arrive
 * and starts a new list of seen requests, so `service.requests` covers what came since the last
 * such call. The service is shared by the tests, while the cache is emptied before each. Within a
 * test the order of calls matters, since earlier ones fill the cache for later ones.
 */
import "fake-indexeddb/auto";
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { settings } from "../../model/settings";
import { cacheService } from "../cache/cacheService";
import { type SeenRequest, startFaultyService } from "../faultyServiceFixture";
import { ANALYSIS_KEYS, type AnalysisKey, type AnalysisOptions } from "../records/analysisOptions";
import { analyzeManuscript } from "./analysis";
import { createBook, getBooks, updateBook } from "./books";
import { windowName } from "./knownTexts";
import { getManuscriptFile } from "./manuscripts";
import { restoreBookVersion, saveBookDraft } from "./versions";
import { updateWorldMapCamera } from "./worldMap";

/**
 * The credentials in the order that the endpoints take them; `as const` makes it a tuple, so that
 * it can be spread into fixed parameters.
 */
const USER = ["token", "a@b.c"] as const;
let service: Awaited<ReturnType<typeof startFaultyService>>;

beforeAll(async () => {
  service = await startFaultyService();
  for (const channel of ["debug", "info", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
});
afterAll(() => service.stop());
beforeEach(() => cacheService.clear());

// The rows pin down how a name is chosen: the encoded `filename*` wins over the plain one, a
// broken escape such as a lone %E2 falls back to the plain one, and an unquoted name isn't read,
// which leaves the default. The type follows the ending, in capitals too.
test.each([
  ["in quotes", 'attachment; filename="Chapter One.docx"', "Chapter One.docx", "wordprocessingml"],
  [
    "with letters of its own",
    `attachment; filename="Anna_s.docx"; filename*=UTF-8''Anna%E2%80%99s%20%D0%BA.docx`,
    "Anna’s к.docx",
    "wordprocessingml",
  ],
  ["of a PDF", 'filename="A.PDF"', "A.PDF", "application/pdf"],
  ["without quotes", "filename=a.docx", "manuscript.docx", "wordprocessingml"],
  ["that can't be read", `filename*=UTF-8''%E2; filename="b.docx"`, "b.docx", "wordprocessingml"],
])("a manuscript with a name %s", async (_how, disposition, name, type) => {
  service.willAnswer({ body: "text", headers: { "Content-Disposition": disposition } });
  const file = await getManuscriptFile("b", ...USER);
  expect(file.name).toBe(name);
  expect(file.type).toContain(type);
});

test("a manuscript comes from the cache where the service has no other text, or is away", async () => {
  const text = async () => (await getManuscriptFile("b", ...USER)).text();
  // A 304 has no body, so the second "old" can only come from the cache. The first request has no
  // tag to send, the second sends the one it was given.
  service.willAnswer({ body: "old", headers: { ETag: '"1"' } }, { status: 304 });
  expect([await text(), await text()]).toEqual(["old", "old"]);
  expect(service.requests.map(({ headers }) => headers["if-none-match"])).toEqual([
    undefined,
    '"1"',
  ]);
  service.willAnswer({ body: "written elsewhere" });
  expect(await text()).toBe("written elsewhere");
  const { apiBaseUrl } = settings;
  // Nothing is expected to answer here, so the text has to come from the cache. The old address is
  // put back below because later tests use the same `settings`.
  settings.apiBaseUrl = "http://127.0.0.1:1";
  expect(await text()).toBe("written elsewhere");
  settings.apiBaseUrl = apiBaseUrl;
});

test("whoever asks for a manuscript while its text changes gets the new one", async () => {
  for (const change of [
    () => saveBookDraft("b", new Uint8Array([65]), ...USER),
    () => restoreBookVersion("b", "v/1", ...USER),
  ]) {
    // The first answer is for the change, the second for the read. A read that didn't wait its
    // turn would take the empty answer, and its text wouldn't be "new".
    service.willAnswer({}, { body: "new" });
    const [, file] = await Promise.all([change(), getManuscriptFile("b", ...USER)]);
    expect(await file.text()).toBe("new");
  }
  // Holds the second round alone, because `willAnswer` started the list anew. The slash in "v/1"
  // is escaped, so it doesn't split the path.
  expect(service.requests.map(({ line }) => line)).toEqual([
    "POST /api/books/b/versions/v%2F1/restore",
    "GET /api/books/b/docx",
  ]);
});

test("a manuscript that can't be fetched is not cached", async () => {
  service.willAnswer({ status: 404, reason: "Not Found" }, { body: "text" });
  const failure = "Failed to fetch manuscript: Not Found";
  await expect(getManuscriptFile("b", ...USER)).rejects.toThrow(failure);
  expect(await (await getManuscriptFile("b", ...USER)).text()).toBe("text");
});

test("what changes in a book changes in the cached list, and nothing else", async () => {
  const worldMap = { nodes: [], viewTransform: { k: 1, x: 0, y: 0 }, nodePositions: {} };
  const one = { id: "1", title: "One", manuscriptAnalysis: { worldMap, fullCritique: {} } };
  const two = { id: "2", title: "Two" };
  service.willAnswer({ body: [one, two] });
  // Fills the cached list that the steps below change.
  await getBooks(...USER);

  // The answer has no title, so the "Uno" expected below must come from the changes that were
  // sent.
  service.willAnswer({ body: { id: "1" } });
  await updateBook("1", { title: "Uno", isHydrated: true }, ...USER);
  const moved = { k: 2, x: 5, y: 5 };
  // The answer also moves a node, yet the expected map keeps its empty `nodePositions`: only the
  // camera that was sent may reach the cache.
  service.willAnswer({ body: { worldMap: { viewTransform: moved, nodePositions: { a: moved } } } });
  await updateWorldMapCamera("1", { viewTransform: moved }, ...USER);
  // An accepted answer must leave the cache alone, so `late` may not appear in `fullCritique`; the
  // finished one after it adds `nlpAnalysis` beside what is there.
  await analyze({ status: "accepted", fullCritique: { late: true } });
  await analyze({ nlpAnalysis: {} });

  // A fetch would meet this failure, so a list that arrives proves that it was cached.
  service.willAnswer({ status: 500 });
  expect(await getBooks(...USER)).toEqual([
    {
      id: "1",
      title: "Uno",
      manuscriptAnalysis: {
        worldMap: { ...worldMap, viewTransform: moved },
        fullCritique: {},
        nlpAnalysis: {},
      },
    },
    two,
  ]);
});

test("forms carry what is set, and nothing that only this page knows", async () => {
  service.willAnswer({ body: { id: "new" } });
  const file = new File(["text"], "a.docx");
  await createBook({ id: "", title: "A", file, isHydrated: true }, file, ...USER);
  expect(await partsOf(service.requests[0]!)).toEqual({
    manuscript: "text",
    bookData: '{"id":"","title":"A"}',
    sender: windowName,
  });
  // 0 is the edge case: it must arrive as "0", while the call below without a tone must send no
  // such field.
  await analyze({}, 0);
  expect(await partsOf(service.requests[0]!)).toMatchObject({ criticTone: "0", force: "true" });
  await analyze({});
  expect(await partsOf(service.requests[0]!)).not.toHaveProperty("criticTone");
});

/**
 * Queues the answer and starts an analysis of book "1" with all options on, `force` on and
 * `deepAnalysis` off. The local `settings` are arguments and hide the imported ones.
 */
async function analyze(answer: object, criticTone?: number) {
  service.willAnswer({ body: answer });
  const entries = ANALYSIS_KEYS.map((key): [AnalysisKey, boolean] => [key, true]);
  const options = Object.fromEntries(entries) as AnalysisOptions;
  const file = new File(["text"], "a.docx");
  const settings = ["critic", "genre", "global", "en-US", ...USER] as const;
  await analyzeManuscript("1", file, options, ...settings, true, false, criticTone);
}

async function partsOf({ headers, body }: SeenRequest) {
  // The body was kept as a string with one character per byte; latin1 turns it back into the same
  // bytes. `Response` then parses the form, for which it needs the boundary in the original
  // content type.
  const form = new Response(Buffer.from(body, "latin1"), {
    headers: { "Content-Type": headers["content-type"]! },
  });
  const parts = [...(await form.formData())].map(async ([name, value]) => [
    name,
    typeof value === "string" ? value : await value.text(),
  ]);
  return Object.fromEntries(await Promise.all(parts));
}
