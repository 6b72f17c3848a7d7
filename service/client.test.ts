/*
 * Runs the client's endpoint functions against a running service, so that both sides are tested
 * together. Before each test a service is started, its address is put into the shared `settings`
 * and an author signs in; the resulting `user` pair is spread as the last arguments of most calls.
 * The global `fetch` is replaced by one that asks for permission first, as a browser does, so a
 * header that the service doesn't allow fails the test. Texts are compared by the bare words in
 * their DOCX.
 */
import "fake-indexeddb/auto";
import { beforeEach, expect, test, vi } from "vitest";
import { unzipDocx } from "../src/model/read/docxPackage";
import { settings } from "../src/model/settings";
import { createBlankDocx } from "../src/services/blankDocx";
import { digestOf } from "../src/services/digestOf";
import { makeDocxFile } from "../src/services/docxFile";
import { fetchUserProfile, updateUserSettings } from "../src/services/endpoints/account";
import {
  createBook,
  createNewVersion,
  deleteBook,
  getBookById,
  getBooks,
} from "../src/services/endpoints/books";
import { getCodexState, saveCodexState } from "../src/services/endpoints/codex";
import { knownText, windowName } from "../src/services/endpoints/knownTexts";
import { exportBookPdf, getManuscriptFile } from "../src/services/endpoints/manuscripts";
import {
  createBookSnapshot,
  discardBookDraft,
  downloadBookVersion,
  listBookVersions,
  promoteBookVersion,
  publishBookVersion,
  restoreBookVersion,
  saveBookDraft,
} from "../src/services/endpoints/versions";
import {
  createGoal,
  deleteGoal,
  getActivity,
  getGoals,
  updateGoal,
} from "../src/services/endpoints/writing";
import type { UserEmail } from "../src/services/records/userProfile";
import { getFeatureFlags } from "../src/services/session/getFeatureFlags";
import { loginLocalUser } from "../src/services/session/loginLocalUser";
import { docxOf, draft, ORIGIN, runService } from "./serviceFixture";

/**
 * Taken before the stub is set: `fetchAsBrowser` would call itself without end if it used the
 * global one.
 */
const fetchAsProgram = fetch;
let user: [token: string, userEmail: UserEmail];

beforeEach(async () => {
  vi.stubGlobal("fetch", fetchAsBrowser);
  for (const channel of ["debug", "info", "warn", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  // The address has to be set before the sign-in below, which already goes to this service.
  settings.apiBaseUrl = await runService();
  const { token, email } = await loginLocalUser("anna@example.com", "a lamp");
  user = [token!, email!];
});

test("a book goes through its life on the author's own service", async () => {
  // The curly apostrophe and the Cyrillic letters don't fit into a plain header. The service sends
  // "Anna_s _____.docx" beside the encoded name, and the client has to pick the encoded one to get
  // this name back.
  const name = "Anna’s Книга.docx";
  const blank = makeDocxFile(await createBlankDocx(), name);
  const { id, knownFiles } = await createBook({ id: "", title: "Anna" }, blank, ...user);
  expect(knownFiles).toEqual([{ name, digest: await digestOf(blank) }]);
  expect((await getBooks(...user)).map((book) => book.id)).toContain(id);
  expect((await getManuscriptFile(id, ...user)).name).toBe(name);

  const write = async (text: string) => saveBookDraft(id, docxOf(text), ...user);
  await write("one");
  const { book } = await publishBookVersion(id, { label: "First" }, ...user);
  expect(book.versionLabel).toBe("First");
  await write("two");
  // No text comes along here, so the service makes a version of the current draft, "two".
  await createBookSnapshot(id, "Second", ...user);
  await write("three");
  expect(knownText(id)).toContain(windowName);
  // This time a text comes along. It becomes a version, while the draft stays at "three".
  await createBookSnapshot(id, "Found", ...user, (await docxOf("four")).buffer);
  // Asks anew each time, since the list grows between the calls. Of several versions with one
  // label it takes the newest, which stands first.
  const find = async (label: string) =>
    (await listBookVersions(id, ...user)).versions.find((version) => version.label === label)!.id;
  expect(await textOf(downloadBookVersion(id, await find("Second"), ...user))).toBe("two");
  expect(await textOf(downloadBookVersion(id, await find("Found"), ...user))).toBe("four");
  // The draft "three" is kept as a checkpoint, and the text of "First" takes its place as the
  // draft.
  await restoreBookVersion(id, await find("First"), ...user);
  expect(await textOf(getManuscriptFile(id, ...user))).toBe("one");
  // Promoting leaves the draft "one" where it is. The promoted "two" shows as the book's text once
  // that draft is discarded.
  await promoteBookVersion(id, await find("Second"), { label: "Third" }, ...user);
  await discardBookDraft(id, ...user);
  expect(await textOf(getManuscriptFile(id, ...user))).toBe("two");
  const uploaded = makeDocxFile(await docxOf("four"), name);
  await createNewVersion(await getBookById(id, ...user), uploaded, ...user);
  expect(await textOf(getManuscriptFile(id, ...user))).toBe("four");

  await deleteBook(id, ...user);
  await expect(getBookById(id, ...user)).rejects.toMatchObject({ status: 404 });
  // The reason given by the service has to reach the author behind the client's own words, not
  // just a status number.
  await expect(exportBookPdf(id, ...user)).rejects.toThrow(
    "PDF export failed: There is no such book",
  );
});

test("of two windows that write in one book, none loses its words", async () => {
  const sea = makeDocxFile(await docxOf("zero"), "sea.docx");
  const { id } = await createBook({ id: "", title: "Sea" }, sea, ...user);
  await getManuscriptFile(id, ...user);
  // Both drafts come from the same window, so the second may replace the first without a
  // checkpoint.
  for (const text of ["one", "one two"]) await saveBookDraft(id, docxOf(text), ...user);

  const headers = { Authorization: `Bearer ${user[0]}` };
  const url = `${settings.apiBaseUrl}/api/books/${id}/draft`;
  // Plays the other window: the request goes past the client's functions, which therefore don't
  // learn that the draft has changed.
  await fetch(url, { method: "PUT", headers, body: await draft("other words") });
  await saveBookDraft(id, docxOf("one two three"), ...user);
  const { versions } = await listBookVersions(id, ...user);
  // The foreign draft was kept when this window saved over it. This window's own "one" and "one
  // two" left no versions, and "Version 1" is the text the book was created with.
  expect(versions.map(({ label }) => label)).toEqual(["Draft", "Version 1"]);
  expect(await textOf(downloadBookVersion(id, versions[0]!.id, ...user))).toBe("other words");

  expect(await textOf(getManuscriptFile(id, ...user))).toBe("one two three");
  // Another write past the client: it must now fetch the new words and not repeat the text it has
  // just handed out.
  await fetch(url, { method: "PUT", headers, body: await draft("written elsewhere") });
  expect(await textOf(getManuscriptFile(id, ...user))).toBe("written elsewhere");
});

test("the author's own things are kept", async () => {
  await updateUserSettings({ displayTheme: "dark" }, ...user);
  expect(await fetchUserProfile(user[0])).toMatchObject({ email: user[1], displayTheme: "dark" });
  const goal = await createGoal({ action: "Write", dueDate: "2027-01-31", bookId: null }, ...user);
  await updateGoal(goal.id, { status: "done" }, ...user);
  // Compares whole goals, so an update that names the status alone must leave the other fields as
  // they were.
  expect(await getGoals(...user)).toEqual([{ ...goal, status: "done" }]);
  await deleteGoal(goal.id, ...user);
  expect(await getGoals(...user)).toEqual([]);
  // The test creates no book itself and relies on the service having one for a new author.
  const [first] = await getBooks(...user);
  const edit = { value: "tall", provenance: "user" as const, timestamp: 1 };
  const fieldEdits = { a: [{ entityId: "a", field: "role", valuesByVersion: [edit] }] };
  const notebook = { bookId: first!.id, userId: user[1], conflicts: [], threads: [] };
  await saveCodexState(first!.id, { ...notebook, fieldEdits, speculativeEntries: [] }, ...user);
  expect(await getCodexState(first!.id, ...user)).toMatchObject({ fieldEdits });
  expect(await getActivity(...user)).toBeInstanceOf(Array);
  expect(await getFeatureFlags()).toMatchObject({ codexEnabled: true });
});

/** A browser first asks whether the page may send these headers, and fails where it may not. */
async function fetchAsBrowser(url: string, request: RequestInit = {}): Promise<Response> {
  // `Headers` gives the names in lower case, hence the lower case of the allowed ones below. A
  // content type that `fetch` adds by itself for a form isn't among them.
  const sent = [...new Headers(request.headers).keys()];
  const question = { Origin: ORIGIN, "Access-Control-Request-Method": request.method ?? "GET" };
  const answer = await fetchAsProgram(url, { method: "OPTIONS", headers: question });
  const allowed = answer.headers.get("Access-Control-Allow-Headers")?.toLowerCase().split(",");
  // If the answer names no allowed headers, as when the origin is refused, `allowed` is undefined
  // and each header sent counts as refused.
  const refused = sent.filter((name) => !allowed?.includes(name));
  if (refused.length > 0) throw new TypeError(`The page may not send ${refused}.`);
  return fetchAsProgram(url, request);
}

/**
 * Takes the promise itself, so a download can be passed in without awaiting it. Dropping the tags
 * joins the words of neighbouring paragraphs without a blank, which does no harm to texts of one
 * paragraph.
 */
async function textOf(file: Promise<File>): Promise<string> {
  const { documentXml = "" } = await unzipDocx(await (await file).arrayBuffer());
  return documentXml.replace(/<[^>]+>/g, "").trim();
}
