/*
 * Plays several windows of one browser that crash and reopen the same book. Each `openWindow`
 * loads the modules anew, so it has its own name and its own known text, while the fake IndexedDB,
 * `locks` and `versions` are shared by all. A window writes copies, `crash` drops its locks, and
 * another window's `recover` then decides which copy goes on as the book and which becomes a
 * version.
 */
import "fake-indexeddb/auto";
import { beforeEach, expect, test, vi } from "vitest";
import { makeDocx } from "../../model/read/docxFixture";
import { unzipDocx } from "../../model/read/docxPackage";

/** The names of the locks that open windows hold. */
const locks = new Set<string>();
/** What has become a version on the service. */
let versions: string[] = [];
let bookId = "";

beforeEach(() => {
  // The database outlives each test; a new id keeps the copies of earlier tests out of sight.
  bookId = crypto.randomUUID();
  versions = [];
  // Whatever is sent counts as a version, read back as plain text.
  vi.stubGlobal("fetch", async (_url: string, { body }: { body: FormData }) => {
    versions.push(await textOf(await (body.get("file") as File).arrayBuffer()));
    return new Response("{}");
  });
  vi.stubGlobal("navigator", {
    locks: {
      // Only notes the name. The lock is held until `crash` removes it.
      request: (name: string) => locks.add(name),
      query: async () => ({ held: [...locks].map((name) => ({ name })) }),
    },
  });
  for (const channel of ["warn", "error"] as const) vi.spyOn(console, channel).mockReturnValue();
});

/** Another one with each call. */
async function openWindow(etag: string) {
  // Must come before the imports, which would otherwise answer the modules of the window before.
  // The three imports then share one set, so `recoverText` sees the text noted here.
  vi.resetModules();
  const { noteKnownText, windowName } = await import("../../services/endpoints/knownTexts");
  const { keepSafetyCopy } = await import("./safetyCopies");
  const { recoverText } = await import("./recoverText");
  // The etag stands for the text this window got from the service; `comesNext` compares it with
  // the one a copy follows.
  noteKnownText(bookId, etag);
  return {
    name: windowName,
    write: async (text: string) => {
      await keepSafetyCopy(bookId, { docx: (await docxOf(text)).buffer });
    },
    // Nine bytes are no zip archive, so neither the changes nor the DOCX can be read.
    writeDamaged: () => keepSafetyCopy(bookId, { docx: new ArrayBuffer(9) }),
    writeDamagedChanges: async (text: string) => {
      // The DOCX is whole, but "[" does not parse, so the text before the changes can still be
      // had.
      await keepSafetyCopy(bookId, { docx: (await docxOf(text)).buffer, changes: "[" });
    },
    recover: async () => {
      const { docx, message } = await recoverText({ bookId, token: "" });
      return { text: docx && (await textOf(docx)), isToldMore: message !== undefined };
    },
    // A browser frees the locks of a window that is gone. This is what tells a copy left behind
    // from one still in use.
    crash: () =>
      [...locks].filter((name) => name.includes(windowName)).map((name) => locks.delete(name)),
  };
}

type OpenWindow = Awaited<ReturnType<typeof openWindow>>;

const docxOf = (text: string) => makeDocx(`<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`);
const textOf = async (docx: ArrayBuffer) =>
  (await unzipDocx(docx)).documentXml?.replace(/<[^>]+>/g, "").trim() ?? "";

test.each([
  ["is still the one before", () => '"1"', "mine", []],
  [
    "was sent from the same window, which never heard of it",
    (name: string) => `"2 ${name}"`,
    "mine",
    [],
  ],
  ["was written elsewhere since", () => '"3"', undefined, ["mine"]],
])(
  "where the service's text %s, the words of a crash go on as the book or a version",
  async (_what, etag, text, kept) => {
    const crashed = await openWindow('"1"');
    await crashed.write("mine");
    crashed.crash();
    const next = await openWindow(etag(crashed.name));
    expect(await next.recover()).toEqual({ text, isToldMore: kept.length > 0 });
    expect(versions).toEqual(kept);
    // Until they are saved, another crash must not lose them.
    next.crash();
    // The second window has kept the recovered text under its own name, so a third one finds it
    // after the next crash.
    expect((await (await openWindow(etag(crashed.name))).recover()).text).toBe(text);
    // A copy that became a version was forgotten, so this opening does not send it again.
    expect(versions).toEqual(kept);
  },
);

test("words that the service does not keep as a version wait for the next opening", async () => {
  const crashed = await openWindow('"1"');
  await crashed.write("mine");
  crashed.crash();
  const { fetch } = globalThis;
  // The refusal makes the snapshot fail before the copy is forgotten, which leaves it for the
  // window below.
  vi.stubGlobal("fetch", async () => new Response("{}", { status: 403 }));
  await (await openWindow('"3"')).recover();
  vi.stubGlobal("fetch", fetch);
  await (await openWindow('"3"')).recover();
  expect(versions).toEqual(["mine"]);
});

test("each window keeps its own words; of those left behind the newest go on", async () => {
  const [first, second, third] = [
    await openWindow('"1"'),
    await openWindow('"1"'),
    await openWindow('"1"'),
  ];
  await first.write("first");
  await second.write("second");
  await third.write("third");
  const next = await openWindow('"1"');
  // All three writers still hold their locks, so none of their copies is touched.
  expect(await next.recover()).toEqual({ text: undefined, isToldMore: false });
  first.crash();
  third.crash();
  // "third" is the newest of the two left behind and goes on; "first" becomes a version, which is
  // what the author is told. "second" still belongs to an open window.
  expect(await next.recover()).toEqual({ text: "third", isToldMore: true });
  expect(versions).toEqual(["first"]);
});

test.each<[string, string | undefined, (crashed: OpenWindow) => unknown]>([
  ["is cut off", undefined, (crashed) => crashed.writeDamaged()],
  [
    "lies in a damaged file",
    undefined,
    async (crashed) => {
      await crashed.write("mine");
      damageFileOf(crashed.name);
    },
  ],
  ["has damaged changes", "before", (crashed) => crashed.writeDamagedChanges("before")],
])("a copy that %s is put aside, the author is told, and the next one counts", async (...given) => {
  const [, text, write] = given;
  const crashed = await openWindow('"1"');
  await write(crashed);
  crashed.crash();
  const next = await openWindow('"1"');
  // With damaged changes the DOCX alone is tried again and gives "before"; in the other cases
  // nothing is left to open.
  expect(await next.recover()).toEqual({ text, isToldMore: true });
  await next.write("later");
  next.crash();
  const last = await openWindow('"1"');
  // Nothing to tell this time: the damaged copy was put aside and does not come up again.
  expect(await last.recover()).toEqual({ text: "later", isToldMore: false });
});

/** Browsers keep a longer DOCX in a file of its own. Who asks for it then loses the whole transaction. */
function damageFileOf(window: string) {
  const { get } = IDBObjectStore.prototype;
  vi.spyOn(IDBObjectStore.prototype, "get").mockImplementation(function (
    this: IDBObjectStore,
    key,
  ) {
    const request = get.call(this, key);
    // An array key turns into a string joined by commas. Only the DOCX of this book and window
    // matches, so all other reads go through.
    if (String(key) === `${bookId},${window},docx`) this.transaction.abort();
    return request;
  });
}
