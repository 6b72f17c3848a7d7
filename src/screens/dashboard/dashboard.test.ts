/*
 * Checks the dashboard's arithmetic with days and words at a fixed moment in a fixed time zone.
 * Both are set before each test and given back afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { wordDelta } from "./ActivityItem";
import { buildBuckets } from "./buildBuckets";
import { daysLeft } from "./daysLeft";

// The evening of a day after which the clocks change.
beforeEach(() => {
  vi.stubEnv("TZ", "Europe/Berlin");
  vi.useFakeTimers({ now: new Date("2026-03-28T23:30:00+01:00") });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// In Berlin 2026-03-29 has 23 hours, so the midnights of the 28th and the 30th lie 47 hours apart,
// which must still round to 2 days.
test.each([
  ["2026-03-27", "1d overdue"],
  ["2026-03-28", "due today"],
  ["2026-03-29", "1d left"],
  ["2026-03-30", "2d left"],
])("a goal for %s is %s", (dueDate, label) => expect(daysLeft(dueDate).label).toBe(label));

test("sign-ins count for the author's own days", () => {
  // One on the 27th and two on the 28th make the final "12"; the one of March 8 is older than the
  // first bar, 3/15, and counts nowhere.
  const times = ["2026-03-27T23:59", "2026-03-28T00:01", "2026-03-28T10:00", "2026-03-08T10:00"];
  const bars = buildBuckets(times.map((time) => ({ timestamp: Date.parse(time), email: "" })));
  expect(bars.map(({ value }) => value).join("")).toBe("00000000000012");
  expect([bars[0]?.label, bars.at(-1)?.label]).toEqual(["3/15", "3/28"]);
});

test("words gained and lost", () =>
  expect([1500, 999, 0, -1500].map(wordDelta)).toEqual([
    "+2k words",
    "+999 words",
    "0 words",
    "-1500 words",
  ]));
