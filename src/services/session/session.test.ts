/*
 * Checks the sign-in and the feature flags against a stubbed `fetch` and a faked clock. A test
 * sets `answers` and `content`; each request takes one status from the queue and leaves its time
 * in `times`.
 */
import "fake-indexeddb/auto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { cacheKeys } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import { getFeatureFlags } from "./getFeatureFlags";
import { loginLocalUser } from "./loginLocalUser";

/** What the service answers to one request after the other: a status, or none when it can't be reached. */
let answers: (number | null)[] = [];
let content: object = {};
/** When it was asked, in seconds. */
let times: number[] = [];

beforeEach(() => {
  // Starts at 0, so that `times` holds plain seconds. Other timers stay real.
  vi.useFakeTimers({ toFake: ["setTimeout", "Date"], now: 0 });
  for (const channel of ["debug", "info", "warn", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  times = [];
  vi.stubGlobal("fetch", async () => {
    times.push(Date.now() / 1000);
    const status = answers.shift();
    // A queue that has run out counts as unreachable, too.
    if (!status) throw new TypeError("Failed to fetch");
    return Response.json(content, { status });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// The columns are the statuses, the seconds at which requests go out, and the e-mail or error
// message. Pauses of 1.5, 3 and 6 seconds add up to 1.5, 4.5 and 10.5.
test.each([
  ["is there after a while", [null, 502, null, 200], [0, 1.5, 4.5, 10.5], "a@b.c"],
  [
    "stays away",
    [null, null, null, null],
    [0, 1.5, 4.5, 10.5],
    "The manuscript service can't be reached.",
  ],
  ["knows no such password", [401], [0], "Wrong password"],
  ["has a fault", [500], [0], "Wrong password"],
])("a sign-in when the service %s", async (_what, statuses, expectedTimes, expected) => {
  answers = [...statuses];
  content = { email: "a@b.c", token: "secret", message: "Wrong password" };
  const outcome = loginLocalUser("A@b.c", "password").then(
    ({ email }) => email,
    (error: Error) => error.message,
  );
  // Goes past the last request at 10.5 seconds.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await outcome).toBe(expected);
  expect(times).toEqual(expectedTimes);
});

test("the profile is cached without its token", async () => {
  const profile = { email: "a@b.c", name: "Ann" };
  content = { ...profile, token: "secret" };
  answers = [200];
  expect(await loginLocalUser("a@b.c", "password")).toEqual(content);
  expect(await cacheService.get(cacheKeys.userProfile("a@b.c"))).toEqual(profile);
});

test("the features are asked for once a minute, also when the service can't tell", async () => {
  const flags = getFeatureFlags();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await flags).toMatchObject({ codexEnabled: true, characterChatEnabled: false });
  await getFeatureFlags();
  // One request and two repeats; the second call adds none, as the fallback is cached.
  expect(times).toHaveLength(3);
  content = { codexEnabled: false };
  answers = [200];
  // The clock reaches 65 seconds, and the fallback expired at 60.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await getFeatureFlags()).toEqual(content);
});
