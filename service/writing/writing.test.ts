/*
 * Sends requests to a running service and compares its answers, so routes, store and sums are
 * tried together. The first test checks the profile's figures against sessions whose sums are easy
 * to follow. The second goes through goals, settings, activity and session updates in turn, and
 * its later steps build on what the earlier ones stored.
 */
import { expect, test } from "vitest";
import type { WritingSession } from "../../src/services/records/writingSession";
import { askAs, runService } from "../serviceFixture";

/**
 * Ten minutes with 200 words, one pause of a minute and one correction, unless `changes` says
 * otherwise. The start has no time zone, so it is read as local time, just as the service reckons
 * days and hours.
 */
const session = (sessionId: string, start: string, changes: Partial<WritingSession> = {}) => ({
  sessionId,
  bookId: "sea",
  startTime: new Date(start).getTime(),
  endTime: new Date(start).getTime() + 600_000,
  durationMs: 600_000,
  wordsTyped: 200,
  wordsDeleted: 20,
  pauseEvents: [{ position: 1, durationMs: 60_000, textContext: "" }],
  correctionEvents: [{ original: "teh", corrected: "the", position: 1 }],
  ...changes,
});

test("the sessions together show how the author writes, also when one of them goes on", async () => {
  const ask = await askAs(await runService());
  // "b" comes twice with the same end. The later one replaces the earlier, so its 50 words must
  // not be counted on top of the 200.
  const sessions = [
    session("b", "2027-01-03T22:00:00", { wordsTyped: 50, pauseEvents: [] }),
    session("a", "2026-12-28T22:30:00", { pauseEvents: [] }),
    // A Sunday belongs to the week of the Monday before it.
    session("b", "2027-01-03T22:00:00"),
    session("c", "2027-01-04T09:00:00", { wordsTyped: 100, wordsDeleted: 30 }),
    session("only-read", "2027-01-11T09:00:00", { wordsTyped: 0 }),
  ];
  let profile: unknown;
  // Asking for the profile after each session makes the service keep weekly sums early, which must
  // then be corrected when "b" changes.
  for (const sent of sessions) {
    await ask("POST /api/writing-intelligence/session", sent);
    profile = await (await ask("GET /api/writing-intelligence/profile")).json();
  }
  // "a", "b" and "c" count, "only-read" does not. 500 words in 30 minutes are 16.7, rounded to 17;
  // 70 deleted of 500 are 0.14; 2 pauses in 30 minutes round to 0.1. The older week has one paused
  // minute in twenty, hence 95.
  expect(profile).toEqual({
    totalSessions: 3,
    totalWordsWritten: 500,
    avgWpm: 17,
    avgCorrectionRate: 0.14,
    weeklyStats: [
      { weekStart: "2027-01-04", avgWpm: 10, totalWords: 100, focusScore: 90 },
      { weekStart: "2026-12-28", avgWpm: 20, totalWords: 400, focusScore: 95 },
    ],
    styleSummary: {
      preferredTimeOfDay: "night",
      avgSessionDurationMs: 600_000,
      avgPauseFrequency: 0.1,
    },
    topMistakes: [{ original: "teh", corrected: "the", count: 3 }],
  });
});

test("what the dashboard and the preferences send comes back", async () => {
  const ask = await askAs(await runService());
  // A refusal comes back as its bare status, so the same helper serves for both outcomes.
  const send = async (request: string, body?: object) => {
    const answer = await ask(request, body);
    return answer.ok ? answer.json() : answer.status;
  };

  const wish = { action: " Finish ", dueDate: "2027-03-01", bookId: null };
  const goal = await send("POST /api/goals", wish);
  expect(goal).toEqual({ ...wish, action: "Finish", id: expect.any(String), status: "active" });
  expect(await send(`PATCH /api/goals/${goal.id}`, { status: "done" })).toMatchObject({
    status: "done",
  });
  expect(await send("GET /api/goals")).toEqual([{ ...goal, status: "done" }]);
  expect(await send("POST /api/goals", { ...wish, dueDate: "soon" })).toBe(400);
  await send(`DELETE /api/goals/${goal.id}`);
  expect(await send("GET /api/goals")).toEqual([]);

  await send("POST /api/user/settings", { language: "en-GB", caretShape: "box" });
  const changed = { language: "en-US", email: "ben@example.com", tokens: 0, caretShape: 5 };
  // The caret's shape stays "box" because 5 is not taken over, and neither the email nor the
  // tokens can be set this way, as the profile below confirms.
  expect(await send("POST /api/user/settings", changed)).toEqual({
    language: "en-US",
    caretShape: "box",
  });
  const profile = await send("GET /api/users/me");
  expect(profile).toMatchObject({ email: "anna@example.com", language: "en-US" });
  expect(profile.tokens).toBeGreaterThan(0);

  expect(await send("GET /api/activity?limit=5")).toMatchObject([{ type: "created" }]);
  await send("DELETE /api/activity");
  expect(await send("GET /api/activity")).toEqual([]);

  // An update is the first that is heard of a session, and one may come after its end.
  const { endTime } = session("wi_1", "2027-01-04T09:00:00");
  const update = (words: number, end: number) =>
    session("wi_1", "2027-01-04T09:00:00", { wordsTyped: words, endTime: end });
  const path = "/api/writing-intelligence";
  // The ends lie at -2, 0 and -1 milliseconds. The last update finds a stored session that ends
  // later, so the 30 words stay.
  await send(`PATCH ${path}/session/wi_1`, update(10, endTime - 2));
  await send(`POST ${path}/session`, update(30, endTime));
  await send(`PATCH ${path}/session/wi_1`, update(20, endTime - 1));
  expect(await send(`GET ${path}/sessions?limit=30`)).toMatchObject([{ wordsTyped: 30 }]);
  expect(await send(`GET ${path}/profile`)).toMatchObject({ totalSessions: 1 });
  // An id has to begin with a letter, a digit or an underscore, so one that climbs to another
  // folder is refused.
  expect(await send(`PATCH ${path}/session/..%2F..%2Fprofile`, update(1, 1))).toBe(400);
});
