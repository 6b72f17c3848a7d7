/*
 * Runs `apiRequest` against a real local service that fails on demand, so that fetching, reading,
 * retrying and error messages are tested together. A test first tells the shared service what to
 * answer, then makes the call and looks at the outcome and at the requests that arrived. The tests
 * use one service and one sign-out hook in turn, so they can't run side by side. The last table
 * tests `fillPath` alone.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { startFaultyService } from "../faultyServiceFixture";
import { apiRequest } from "./apiRequest";
import { fillPath } from "./fillPath";
import { noteEndedToken, setAuthErrorCallback } from "./signOutHook";

let service: Awaited<ReturnType<typeof startFaultyService>>;

beforeAll(async () => {
  service = await startFaultyService();
  // Many cases fail on purpose; this keeps what they write to the console out of the test output.
  for (const channel of ["debug", "info", "warn", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
});
afterAll(() => service.stop());

const GATEWAY =
  "API Error: Gateway timeout from server. Analysis may still be running; please check status shortly.";

// Each row has the service's answers, the expected result or error message, and the number of
// requests. The first rows show where the message comes from: the body's `message`, else the
// reason phrase, else a text made from the status. Rows with one answer and 3 attempts need the
// service to repeat its last answer.
test.each([
  [
    "explains itself",
    [{ status: 404, body: { message: "No such book" } }],
    "API Error: No such book",
    1,
  ],
  [
    "gives a reason only",
    [{ status: 403, reason: "Forbidden", body: "" }],
    "API Error: Forbidden",
    1,
  ],
  ["says nothing", [{ status: 404, body: "gone" }], "API Error: Request failed with status 404", 1],
  ["has lost the session", [{ status: 401 }], "Authentication failed. Please sign in again.", 1],
  ["fails for good", [{ status: 500, body: { message: "Full" } }], "API Error: Full", 3],
  ["can't be reached behind its gateway", [{ status: 502 }], GATEWAY, 3],
  ["is not available", [{ status: 503, reason: "Busy" }], "API Error: Busy", 3],
  ["breaks off", [{ body: "half", breaksOff: true }], "terminated", 3],
  [
    "answers at the third attempt",
    [{ status: 503 }, { status: 500 }, { body: { id: "b" } }],
    { id: "b" },
    3,
  ],
  [
    "answers no JSON where it says so",
    [{ headers: { "Content-Type": "application/json" }, body: "{" }],
    "{",
    1,
  ],
  ["answers nothing", [{ body: "" }], "", 1],
])("a service that %s", async (_what, answers, expected, attempts) => {
  service.willAnswer(...answers);
  // Two retries make at most three attempts, with waits of 1 and 2 milliseconds. The `catch` turns
  // a failure into its message, so one comparison serves both outcomes.
  const outcome = apiRequest("/api/books", {}, "", 2, 1).catch((error: Error) => error.message);
  expect(await outcome).toEqual(expected);
  expect(service.requests).toHaveLength(attempts);
});

test("a request says who asks, and sends records as JSON", async () => {
  service.willAnswer({});
  const goal = { action: "“Zoë”", dueDate: "", bookId: null };
  await apiRequest("/api/goals", { method: "POST", body: goal }, "secret", 0, 0, "a@b.c");
  await apiRequest("/api/books", {}, "cookie-session");
  const [sent, withCookies] = service.requests;
  // The recorded body holds one character per byte; going back to bytes and reading them as UTF-8
  // restores the quotes and the "ë".
  expect(Buffer.from(sent!.body, "latin1").toString()).toBe(
    '{"action":"“Zoë”","dueDate":"","bookId":null}',
  );
  expect(sent!.headers).toMatchObject({
    authorization: "Bearer secret",
    "x-user-email": "a@b.c",
    "content-type": "application/json",
  });
  expect(withCookies!.headers.authorization).toBeUndefined();
});

test("an aborted request is not tried again", async () => {
  // A 500 would be tried again, so a single request at the end shows that the abort stopped the
  // loop.
  service.willAnswer({ status: 500 });
  const abort = new AbortController();
  const request = apiRequest("/api/books", {}, "", 3, 1000, undefined, abort.signal);
  // Not awaited, because the request below settles only after this abort. If the abort falls into
  // the pause of 1000 milliseconds, the next `fetch` rejects at once without reaching the service.
  vi.waitFor(() => expect(service.requests).toHaveLength(1)).then(() => abort.abort());
  await expect(request).rejects.toMatchObject({ name: "AbortError" });
  expect(service.requests).toHaveLength(1);
});

test("the author is signed out once when several calls are refused", async () => {
  // Only the clock is faked; real timers keep the network calls going.
  vi.useFakeTimers({ toFake: ["Date"] });
  const signOut = vi.fn();
  setAuthErrorCallback(signOut);
  service.willAnswer({ status: 401 });
  const runs = [];
  // The steps add up: the calls happen at 0, 3 and 6 seconds. The second is too soon after the
  // first sign-out to cause another, the third is not.
  for (const seconds of [0, 3, 3]) {
    vi.setSystemTime(Date.now() + seconds * 1000);
    await expect(apiRequest("/api/books")).rejects.toMatchObject({ status: 401 });
    runs.push(signOut.mock.calls.length);
  }
  expect(runs).toEqual([1, 1, 2]);

  // The author has signed out himself, and maybe in again.
  noteEndedToken("old");
  // Six seconds were enough for a new sign-out above, so here only the noted token can hold it
  // back.
  vi.setSystemTime(Date.now() + 6000);
  await expect(apiRequest("/api/books", {}, "old")).rejects.toMatchObject({ status: 401 });
  expect(signOut).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

// Null marks an id that must throw. Three dots are an ordinary name, whereas "." and ".." would
// change the path.
test.each([
  ["a/b?c#d", "a%2Fb%3Fc%23d"],
  ["...", "..."],
  ["..", null],
  [".", null],
  ["", null],
])("the id %o as a segment of a path", (id, segment) => {
  const fill = () => fillPath("/api/books/:id/draft", [id]);
  if (segment === null) expect(fill).toThrow();
  else expect(fill()).toBe(`/api/books/${segment}/draft`);
});
