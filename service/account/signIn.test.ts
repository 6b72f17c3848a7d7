/*
 * Tests signing in, sessions and the separation of authors against a running service, mostly
 * through HTTP requests. Each test has a folder of its own, and some change its files by hand or
 * start a second service on it, to see what survives on disk. Where time matters only `Date` is
 * faked: the clock stands still until a test moves it, while network and timers go on as usual.
 */
import { mkdir, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { ANNA, askAs, ORIGIN, runService, signIn, temporaryFolder } from "../serviceFixture";
import { Store } from "../store/Store";
import { hashPassword } from "./passwords";

test("the first to sign in gets the account, and later only who knows the password", async () => {
  const folder = await temporaryFolder();
  const url = await runService(folder);
  const flags = async () => (await fetch(`${url}/api/feature-flags`)).json();
  expect(await flags()).toMatchObject({ codexEnabled: true, firstSignIn: true });

  const first = await signIn(url);
  expect(await first.json()).toMatchObject({ email: ANNA.email, token: expect.any(String) });
  expect(await flags()).toMatchObject({ firstSignIn: false });

  // Changes one part of the right account at a time, so that the answer shows which part was
  // refused.
  const refused = async (account: object) => {
    const answer = await signIn(url, { ...ANNA, ...account });
    return [answer.status, (await answer.json()).message];
  };
  expect(await refused({ email: "ana@example.com" })).toEqual([
    401,
    expect.stringContaining("ana@example.com"),
  ]);
  expect(await refused({ password: "a lamb" })).toEqual([
    401,
    expect.stringContaining("password.json"),
  ]);
  // Capitals and spaces around the address make no difference.
  expect((await signIn(url, { ...ANNA, email: " Anna@Example.com " })).status).toBe(200);
});

test("a stranger can't fill the memory", async () => {
  const password = "x".repeat(100_000);
  expect((await signIn(await runService(), { ...ANNA, password })).status).toBe(413);
});

test("who removes the old password from the folder sets a new one", async () => {
  const folder = await temporaryFolder();
  const url = await runService(folder);
  const ask = await askAs(url);
  // Only one author has signed in, so the first folder is the right one.
  const [author = ""] = await readdir(join(folder, "authors"));
  await rm(join(folder, "authors", author, "password.json"));

  const renewed = { ...ANNA, password: "another lamp" };
  const askAgain = await askAs(url, renewed);
  expect((await askAgain("GET /api/users/me")).status).toBe(200);
  // The new password also ends the sessions that were begun with the old one.
  expect((await ask("GET /api/users/me")).status).toBe(401);
  expect((await signIn(url)).status).toBe(401);
});

test("guessing gets slower, also for guesses made at once", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const url = await runService();
  await signIn(url);
  // All eight are sent before any is answered. `Promise.all` keeps their order, so the statuses
  // below also show that they are counted one after another.
  const guesses = Array.from({ length: 8 }, (_, index) =>
    signIn(url, { ...ANNA, password: `guess ${index}` }),
  );
  const statuses = (await Promise.all(guesses)).map(({ status }) => status);
  // The fourth failure is still answered with 401, but it closes the brake for 2 ** 0 = 1 second.
  // As the clock stands still, the other four all fall into that second.
  expect(statuses).toEqual([401, 401, 401, 401, 429, 429, 429, 429]);
  // While the brake is closed the password isn't even looked at, so the right one is refused too.
  expect((await signIn(url)).status).toBe(429);
  // Exactly at the end of the wait the remaining time is 0, and the brake lets the attempt
  // through.
  vi.setSystemTime(Date.now() + 1000);
  expect((await signIn(url)).status).toBe(200);
});

test("who signs out has a minute for his last words", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const folder = await temporaryFolder();
  const url = await runService(folder);
  // Two sessions of the same author, of which only the first signs out.
  const [ask, askElsewhere] = [await askAs(url), await askAs(url)];
  await ask("POST /api/user/logout");
  expect((await ask("GET /api/books")).status).toBe(200);
  vi.setSystemTime(Date.now() + 61_000);
  expect((await ask("GET /api/books")).status).toBe(401);
  expect((await askElsewhere("GET /api/books")).status).toBe(200);
});

test("a session outlives the service, and nobody reaches another author's books", async () => {
  const folder = await temporaryFolder();
  const store = await Store.open(folder);
  const accounts = [ANNA, { email: "ben@example.com", password: "a boat" }] as const;
  // Signing in creates an account only for the first who comes, so the second author has to be put
  // into the store directly.
  for (const { email, password } of accounts) {
    const hash = await hashPassword(password);
    await store.addAuthor({ email }, async (author) => {
      await author.update("password", () => hash);
    });
  }
  const anna = store.authorWithEmail(ANNA.email)!;
  await anna.books.add("Hers", async (id) => ({
    record: { id, title: "Hers" },
    manuscript: "hers.docx",
    versions: [],
  }));
  // The session is begun before the service starts, which can know it only from the folder.
  const token = await store.sessions.begin(anna.id);

  const url = await runService(folder);
  const headers = { Authorization: `Bearer ${token}` };
  const [book] = await (await fetch(`${url}/api/books`, { headers })).json();
  expect(book).toMatchObject({ title: "Hers" });

  const askAsBen = await askAs(url, accounts[1]);
  expect(await (await askAsBen("GET /api/books")).json()).toEqual([]);
  const path = `/api/books/${book.id}`;
  // With plain slashes `fetch` would resolve the ".." itself and ask for another path. Encoded
  // they reach the service, where decoding them would lead from Ben's books into Anna's folder.
  const around = `/api/books/..%2F..%2F${anna.id}%2Fbooks%2F${book.id}`;
  for (const request of [
    `GET ${path}`,
    `GET ${path}/docx`,
    `DELETE ${path}`,
    `GET ${path}/versions`,
    `POST ${path}/publish`,
    `GET ${around}`,
  ]) {
    const answer = await askAsBen(request, request.startsWith("POST") ? {} : undefined);
    // The request is compared as well, so that a failure names the one that got through.
    expect([request, answer.status]).toEqual([request, 404]);
  }
});

test("damaged files are put aside, and who signs in again has all books", async () => {
  const folder = await temporaryFolder();
  await signIn(await runService(folder));
  const [author = ""] = await readdir(join(folder, "authors"));
  const damaged = [join(folder, "sessions.json"), join(folder, "authors", author, "profile.json")];
  // JSON that breaks off in the middle, as after an interrupted write.
  for (const path of damaged) await writeFile(path, '{"email": "an');
  vi.spyOn(console, "error").mockReturnValue();

  // A second service on the same folder has to read the damaged files anew.
  const ask = await askAs(await runService(folder));
  expect(await (await ask("GET /api/books")).json()).toMatchObject([{ title: "Slack Water" }]);
  expect(await (await ask("GET /api/users/me")).json()).toMatchObject({ email: ANNA.email });
  for (const path of damaged) {
    const aside = (await readdir(dirname(path))).find((name) =>
      name.startsWith(`${basename(path)}.damaged`),
    );
    // The damaged text is kept unchanged, so that it could still be repaired by hand.
    expect(await readFile(join(dirname(path), aside ?? ""), "utf8")).toBe('{"email": "an');
  }
});

test("where the disk takes nothing more, the author stays signed in", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const folder = await temporaryFolder();
  const ask = await askAs(await runService(folder));
  await rm(join(folder, "sessions.json"));
  // A file can't be written where a folder of the same name stands, so saving the sessions fails
  // as it would on a full disk.
  await mkdir(join(folder, "sessions.json"));
  vi.setSystemTime(Date.now() + 48 * 60 * 60 * 1000);
  vi.spyOn(console, "error").mockReturnValue();
  expect((await ask("GET /api/books")).status).toBe(200);
});

// A browser sends the text "null" as the origin of a page opened from a file. A program sends no
// such header at all, which is why the two are answered differently.
test.each([
  ["the page", ORIGIN, 200],
  ["a program", undefined, 200],
  ["another page", "http://elsewhere.example", 403],
  ["a file, or a page that hides where it comes from", "null", 403],
])("%s is answered as it may be", async (_who, origin, status) => {
  const url = await runService();
  const headers: HeadersInit = origin ? { Origin: origin } : {};
  const answer = await fetch(`${url}/api/feature-flags`, { headers });
  expect(answer.status).toBe(status);
  const allowed = answer.headers.get("Access-Control-Allow-Origin");
  // Only the page's own origin is named in the answer; the program is served without the header.
  expect(allowed).toBe(origin === ORIGIN ? ORIGIN : null);
});
