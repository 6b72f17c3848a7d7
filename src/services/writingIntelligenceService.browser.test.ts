/*
 * Runs the service on fake timers against a stubbed fetch, which notes each request as method,
 * last path segment and word count, such as "PATCH s 5". The tests compare these notes in order.
 * `status` is what the stub answers with, and localStorage carries an unsent session from one
 * service instance to the next.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { WritingSession } from "./records/writingSession";
import { WritingIntelligenceService } from "./writingIntelligenceService";

const sessionOf = (sessionId: string, wordsTyped: number) =>
  ({ sessionId, wordsTyped }) as WritingSession;

let service: WritingIntelligenceService;
let sent: string[] = [];
let status = 200;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(console, "error").mockReturnValue();
  vi.stubGlobal("fetch", async (url: string, { method, body }: RequestInit) => {
    sent.push(
      `${method} ${new URL(url).pathname.split("/").at(-1)} ${JSON.parse(String(body)).wordsTyped}`,
    );
    return new Response("{}", { status });
  });
  localStorage.clear();
  status = 200;
  service = new WritingIntelligenceService();
  service.init("token");
  sent = [];
});
afterEach(() => {
  service.destroy();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a session is sent every two minutes and at its end", async () => {
  let words = 0;
  service.beginSession("s", () => sessionOf("s", words));
  // The words are still 0 at this beat, so nothing is sent.
  await vi.advanceTimersByTimeAsync(120_000);
  words = 5;
  // Ignored while "s" runs; if it took over, its null snapshot would leave the next beat empty.
  service.beginSession("other", () => null);
  await vi.advanceTimersByTimeAsync(120_000);
  await service.endSession(sessionOf("s", 7));
  await vi.advanceTimersByTimeAsync(300_000);
  expect(sent).toEqual(["PATCH s 5", "POST session 7"]);
});

test.each([
  ["could not be sent", () => service.endSession(sessionOf("s", 7)), "POST session 7"],
  [
    "was cut short",
    async () => {
      service.beginSession("s", () => sessionOf("s", 0));
      window.dispatchEvent(new Event("beforeunload"));
    },
    "POST session 0",
  ],
])("a session that %s is sent with the next one, once", async (_what, end, expected) => {
  status = 400;
  await end();
  sent = [];
  // The first start empties the storage before it sends, so the second finds nothing, though
  // status 400 fails that upload too.
  for (let start = 0; start < 2; start += 1) {
    service = new WritingIntelligenceService();
    service.init("token");
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(sent).toEqual([expected]);
});
