/*
 * Sends requests to a running service and checks the answers, and in two tests also damages or
 * swaps files in the folder of a book. Each test starts a service of its own, so no books carry
 * over. Texts are a few words long, which lets a word count or a download tell which text is
 * current. Most steps build on the state that the step before left, so their order matters.
 */
import {
  mkdirSync,
  readdirSync,
  readFileSync,
  rmdirSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import type { BookRecord } from "../../src/services/records/bookRecord";
import type { BookVersionEntry } from "../../src/services/records/bookVersionEntry";
import {
  type Ask,
  askAs,
  draft,
  manuscript,
  runService,
  temporaryFolder,
  textIn,
} from "../serviceFixture";

/**
 * Starts a service and puts one book on the shelf. The id is sent empty because the service gives
 * one; title and `createdAt` are what a repeated request is recognised by.
 */
async function newBook(text: string) {
  const ask = await askAs(await runService());
  const data = { id: "", title: "The Sea", createdAt: 5, pageCount: 1, version: 1 };
  const answer = await ask("POST /api/books", await manuscript(text, data));
  const book: BookRecord = await answer.json();
  const path = `/api/books/${book.id}`;
  return { ask, book, path };
}

/**
 * Checks the status first, so that a refused request fails here and not later at a missing field.
 * The promise is awaited twice, but the body is read once.
 */
const json = async (answer: Promise<Response>) => {
  const { status } = await answer;
  expect(status).toBe(200);
  return (await answer).json();
};

/** The versions as "how they came about: name", newest first. */
async function history(ask: Ask, path: string) {
  const { versions } = await json(ask(`GET ${path}/versions`));
  return versions.map(({ source, label }: BookVersionEntry) => `${source}: ${label}`);
}

test("no text is lost on the way of a book through drafts and versions", async () => {
  const { ask, book, path } = await newBook("one");
  const text = () => textIn(ask(`GET ${path}/docx`));
  expect(book).toMatchObject({
    title: "The Sea",
    fileName: "novel.docx",
    createdAt: 5,
    version: 1,
    versionMetrics: { wordCount: 1 },
    gcsPath: expect.any(String),
  });

  // Two words in the draft, hence the `draftWordCount` of 2; the published version still has one.
  await json(ask(`PUT ${path}/draft`, await draft("one two")));
  expect(await text()).toBe("one two");
  expect(await json(ask(`GET ${path}`))).toMatchObject({ draftWordCount: 2 });
  const published = await json(ask(`POST ${path}/publish`, { label: "Second" }));
  expect(published.book).toMatchObject({ version: 2, versionLabel: "Second" });
  expect(published.book).not.toHaveProperty("draftUpdatedAt");
  expect(published.book).not.toHaveProperty("draftWordCount");

  // The page sends once more what was just published: that is no draft.
  await json(ask(`PUT ${path}/draft`, await draft("one two")));
  expect((await json(ask(`GET ${path}`))).draftUpdatedAt).toBeUndefined();

  await json(ask(`PUT ${path}/draft`, await draft("one two three")));
  const { versions } = await json(ask(`GET ${path}/versions`));
  // Versions come newest first, so the last is the imported "one".
  const first = versions.at(-1).id;
  await json(ask(`POST ${path}/versions/${first}/restore`));
  expect(await text()).toBe("one");
  // Restoring set the draft "one two three" aside as a version, but made none for the restored
  // text itself.
  expect(await history(ask, path)).toEqual([
    "pre-replace: Draft",
    "manual: Second",
    "import: Version 1",
  ]);
  const { versions: now } = await json(ask(`GET ${path}/versions`));
  expect(await textIn(ask(`GET ${path}/versions/${now[0].id}/download`))).toBe("one two three");

  await json(ask(`PUT ${path}/draft`, await draft("one four")));
  // Promotes "one two three" while the draft "one four" is open. The version gets a number and a
  // name, and the draft stays the current text.
  const promoted = await json(ask(`POST ${path}/versions/${now[0].id}/promote`, { label: "Best" }));
  expect(promoted.book).toMatchObject({ version: 3, versionLabel: "Best" });
  // The draft must count as newer than the version that was just published, or it would look
  // outdated.
  expect(promoted.book.draftUpdatedAt).toBeGreaterThan(promoted.book.versionMetrics.lastCalculated);
  expect(await text()).toBe("one four");

  // Sent as the page would send it, with the whole record; the route takes only the id from it.
  const data = { ...promoted.book, pagesAnalysisComplete: true };
  const replaced = await json(ask("POST /api/books/new-version", await manuscript("five", data)));
  expect(replaced).toMatchObject({ id: book.id, version: 4, versionMetrics: { wordCount: 1 } });
  expect(await text()).toBe("five");
  // The draft "one four" was set aside before "five" came in, so it stands between "Best" and
  // version 4.
  expect((await history(ask, path)).slice(0, 3)).toEqual([
    "import: Version 4",
    "pre-replace: Draft",
    "manual: Best",
  ]);

  // Newest first, and counted from version to version: "Best" with three words to "five" is -2,
  // "Second" with two words to "Best" is 1. The draft of two words in between doesn't count.
  const activity = await json(ask("GET /api/activity?limit=2"));
  expect(activity).toMatchObject([{ wordCountDelta: -2 }, { wordCountDelta: 1 }]);
});

test("a draft that its sender doesn't know becomes a version, unless only the answer was lost", async () => {
  const { ask, path } = await newBook("one");
  const save = async (text: string, sender: string, replaces: string) => {
    const form = await draft(text);
    form.set("sender", sender);
    form.set("replaces", replaces);
    return (await json(ask(`PUT ${path}/draft`, form))).etag;
  };
  // The tag of the imported text. It is sent with all three drafts, though it is outdated from the
  // second on.
  const etag = (await ask(`GET ${path}/docx`)).headers.get("ETag") ?? "";
  await save("one two", "aaaaaaaa", etag);
  // The tag no longer fits, but the current file bears this sender's name, so it is replaced
  // without a version.
  await save("one two three", "aaaaaaaa", etag);
  expect(await history(ask, path)).toEqual(["import: Version 1"]);
  // Neither the tag nor the sender fits: "one two three" becomes a version before "one four" takes
  // its place.
  await save("one four", "bbbbbbbb", etag);
  expect(await history(ask, path)).toEqual(["pre-replace: Draft", "import: Version 1"]);
});

test("a book that is sent twice stands on the shelf once", async () => {
  const { ask, book } = await newBook("one");
  const data = { title: "The Sea", createdAt: 5 };
  const again = await json(ask("POST /api/books", await manuscript("one", data)));
  expect(again.id).toBe(book.id);
  // Two and not three: the shelf also holds a book that this test didn't add.
  expect(await json(ask("GET /api/books"))).toHaveLength(2);
});

test("damaged files put no book out of reach: the last good text is shown, and the author is told", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const folder = await temporaryFolder();
  const ask = await askAs(await runService(folder));
  const { id } = await json(ask("POST /api/books", await manuscript("one", { title: "The Sea" })));
  const path = `/api/books/${id}`;
  const [author = ""] = readdirSync(join(folder, "authors"));
  const bookFolder = join(folder, "authors", author, "books", id);
  // The first 100 bytes stay. A DOCX loses the record at its end by which `isWhole` knows it.
  const cutOff = (file: string) => truncateSync(join(bookFolder, file), 100);
  // Saves a draft and gives the name of its file: the tag is that name in quotes, which
  // `JSON.parse` takes off.
  const draftFile = async (text: string) =>
    JSON.parse((await json(ask(`PUT ${path}/draft`, await draft(text)))).etag);

  cutOff(await draftFile("one two"));
  // Both requests mend the book when they come first. Sent at once, they must agree on the text,
  // and the damaged one must become a version only once.
  const [book, text] = await Promise.all([
    json(ask(`GET ${path}`)),
    textIn(ask(`GET ${path}/docx`)),
  ]);
  expect([text, book.notice]).toEqual(["one", expect.stringContaining("damaged")]);
  expect(await history(ask, path)).toEqual(["pre-replace: Damaged text", "import: Version 1"]);
  const { versions } = await json(ask(`GET ${path}/versions`));
  const restore = (version: BookVersionEntry) => ask(`POST ${path}/versions/${version.id}/restore`);
  // The newest version is the damaged text itself, which can't be made current again.
  expect((await restore(versions[0])).status).toBe(400);

  // Found by the author himself, on his way to an older version.
  cutOff(await draftFile("one three"));
  // Restoring meets the damaged draft without a look at the book before it. The author chose the
  // text himself, so no notice is left.
  await json(restore(versions[1]));
  expect((await json(ask(`GET ${path}`))).notice).toBeUndefined();

  await draftFile("one four");
  // The record is cut off first and then missing altogether; either way the book is put together
  // from its id and its files.
  for (const damage of [cutOff, (file: string) => rmSync(join(bookFolder, file))]) {
    damage("book.json");
    const shelf = await json(ask("GET /api/books"));
    // The title comes from the id, which doesn't keep the capital of "Sea".
    expect(shelf.find((one: BookRecord) => one.id === id)).toMatchObject({
      title: "The sea",
      notice: expect.stringContaining("damaged"),
    });
    expect(await textIn(ask(`GET ${path}/docx`))).toBe("one four");
    // One version for each text file: "one" and "one four" are whole, the two others were cut off.
    expect(await history(ask, path)).toHaveLength(4);
  }
});

test("texts that an older record doesn't know become versions, and the newer one still finds them", async () => {
  const folder = await temporaryFolder();
  const ask = await askAs(await runService(folder));
  const { id } = await json(ask("POST /api/books", await manuscript("one", { title: "The Sea" })));
  const path = `/api/books/${id}`;
  const [author = ""] = readdirSync(join(folder, "authors"));
  const bookFolder = join(folder, "authors", author, "books", id);
  const record = join(bookFolder, "book.json");
  // Knows only "one", while the record read after the next draft also knows "two".
  const older = readFileSync(record);
  await json(ask(`PUT ${path}/draft`, await draft("two")));
  const newer = readFileSync(record);

  writeFileSync(record, older);
  // The file of "two" is unknown to the older record and becomes a version. "three" is an ordinary
  // draft and gives way to "four" without one.
  for (const text of ["three", "four"]) await json(ask(`PUT ${path}/draft`, await draft(text)));
  const { versions } = await json(ask(`GET ${path}/versions`));
  const texts = versions.map(({ id }: BookVersionEntry) =>
    textIn(ask(`GET ${path}/versions/${id}/download`)),
  );
  expect(await Promise.all(texts)).toEqual(["two", "one"]);
  mkdirSync(`${record}.tmp`); // in the way of the next record
  vi.spyOn(console, "error").mockReturnValue();
  expect((await ask(`PUT ${path}/draft`, await draft("five"))).status).toBe(500);
  // Cleared away before the count: `book.json` and the texts "one", "two" and "four" are left.
  rmdirSync(`${record}.tmp`);
  // What was replaced has gone, and what could not take its place.
  expect(readdirSync(bookFolder)).toHaveLength(4);

  // The newer record names "two" as its draft, which works only because that file was not removed
  // meanwhile.
  writeFileSync(record, newer);
  expect(await textIn(ask(`GET ${path}/docx`))).toBe("two");
});

test("a file that is no whole manuscript is refused, a damaged draft only for now", async () => {
  const { ask, path } = await newBook("one");
  const form = await manuscript("two", { title: "Two" });
  const whole = form.get("manuscript") as File;
  // Without a comment the last record of an archive is 22 bytes long, so cutting off 40 takes it
  // away.
  form.set("manuscript", new File([whole.slice(0, -40)], "two.docx"));
  const refused = await ask("POST /api/books", form);
  expect([refused.status, (await refused.json()).message]).toEqual([
    400,
    expect.stringContaining("two.docx can't be opened: the file is damaged"),
  ]);

  const damaged = new FormData();
  damaged.set("file", new File([whole.slice(0, -40)], "draft.docx"));
  // The same damage gets 503 here and not 400, because the page is to send its draft again.
  expect((await ask(`PUT ${path}/draft`, damaged)).status).toBe(503);
  expect(await textIn(ask(`GET ${path}/docx`))).toBe("one");
});

test("a file name comes back whole that no header can hold", async () => {
  const { ask } = await newBook("one");
  const form = await manuscript("two", { title: "Two" });
  form.set("manuscript", new File([form.get("manuscript") as File], "Anna’s “море” (2).docx"));
  const { id, fileName } = await json(ask("POST /api/books", form));
  expect(fileName).toBe("Anna’s “море” (2).docx");
  const header = (await ask(`GET /api/books/${id}/docx`)).headers.get("Content-Disposition") ?? "";
  // Characters that don't fit become one underscore each: the apostrophe, and six for the quoted
  // word with its two quotation marks.
  expect(/filename="([^"]+)"/.exec(header)?.[1]).toBe("Anna_s ______ (2).docx");
  // The full name travels percent-encoded in a second parameter, so it holds no space at which the
  // pattern would stop.
  expect(decodeURIComponent(/filename\*=UTF-8''(\S+)/.exec(header)?.[1] ?? "")).toBe(fileName);
});

test("20 requests at once leave one of the texts, and every version", async () => {
  const { ask, path } = await newBook("zero");
  const answers = Array.from({ length: 20 }, async (_, index) => {
    const body = index % 2 ? { label: `v${index}` } : await draft(`text ${index}`);
    return ask(index % 2 ? `POST ${path}/versions` : `PUT ${path}/draft`, body);
  });
  expect((await Promise.all(answers)).map(({ status }) => status)).toEqual(Array(20).fill(200));
  expect(await textIn(ask(`GET ${path}/docx`))).toMatch(/^text \d+$/);
  // Ten odd numbers make ten named versions, and the import is the eleventh. A lost update would
  // leave fewer.
  expect(await history(ask, path)).toHaveLength(11);
});
