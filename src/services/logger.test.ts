/*
 * Checks the lines that a `Logger` hands to the shell, through a stubbed `window` whose `writeLog`
 * collects them in `lines`. Each test gets a new logger with file logging on and an empty list.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Logger } from "./logger";

const lines: string[] = [];
let logger: Logger;

beforeEach(() => {
  for (const channel of ["debug", "info", "warn", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  // A real event target, since the constructor adds listeners to `window`; it has to be stubbed
  // before the logger is made.
  const page = new EventTarget();
  const writeLog = async (line: string) => {
    // Cuts off the leading time, which differs from run to run.
    lines.push(line.replace(/^\[.*?\] /, ""));
    // Each write fails, so the tests also run through the logger's handling of a rejected write.
    throw new Error("The disk is full");
  };
  vi.stubGlobal("window", Object.assign(page, { DesktopBridge: { writeLog } }));
  logger = new Logger();
  logger.enableFileLogging(true);
  // Drops the line that switching on has just written.
  lines.length = 0;
});
afterEach(() => {
  vi.unstubAllGlobals();
});

/**
 * Leads back to itself, which makes `JSON.stringify` throw and the logger write field by field.
 */
const circle: Record<string, unknown> = { name: "circle" };
circle.self = circle;

test.each([
  ["no context", undefined, "[INFO] Saved"],
  ["an empty one", {}, "[INFO] Saved"],
  ["fields", { bookId: "b", pages: 3 }, '[INFO] Saved {"bookId":"b","pages":3}'],
  ["line breaks", { text: "a\nb\u2028c" }, '[INFO] Saved {"text":"a\\nb c"}'],
  ["a circle", { circle, pages: 3 }, '[INFO] Saved {"circle":"[object Object]","pages":3}'],
  ["a big number", { size: 3n }, '[INFO] Saved {"size":"[object BigInt]"}'],
])("a line for %s", (_what, context, line) => {
  logger.info("Saved", context);
  expect(lines).toEqual([line]);
});

test("errors show what happened", () => {
  logger.error("Two\r\nlines", { error: new TypeError("No page") });
  expect(lines[0]).toMatch(
    /^\[ERROR\] Two lines \{"error":\{"name":"TypeError","message":"No page","stack":/,
  );
});

test("calls are recorded below the minimum level, and slow ones stand out", () => {
  const call = { endpoint: "/api/books", method: "GET", status: 200, success: true };
  const size = { requestSize: 0, responseSize: 2, userAgent: "", timestamp: "" };
  logger.debug("Not important");
  // Exactly 5000 is not slow yet, 5001 is: two calls, three lines.
  for (const duration of [5000, 5001]) logger.logApiCall({ ...call, ...size, duration });
  expect(lines.map((line) => line.replace(/ \{.*/, ""))).toEqual([
    "[DEBUG] API Call: GET /api/books",
    "[DEBUG] API Call: GET /api/books",
    "[WARN] Slow API call detected",
  ]);
});

test("the file hears that it is switched on, and nothing after it is switched off", () => {
  logger.enableFileLogging(false);
  logger.error("Unheard");
  logger.enableFileLogging(true);
  expect(lines).toEqual(["[INFO] File logging enabled"]);
});
