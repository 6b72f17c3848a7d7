/*
 * Runs `CacheService` against a fake IndexedDB and moves a faked clock to let entries expire. The
 * tests share one database, so each begins by clearing it, which also resets the counters.
 */
import "fake-indexeddb/auto";
import { openDB } from "idb";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CacheService } from "./cacheService";

let cache: CacheService;

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  for (const channel of ["info", "warn", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  cache = new CacheService();
  await cache.clear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("an entry lives as long as it was given, however often it is read", async () => {
  const start = Date.now();
  await cache.set("books", ["a"], { ttl: 300, version: "1" });
  const found = [];
  for (const seconds of [100, 299, 301]) {
    vi.setSystemTime(start + seconds * 1000);
    found.push(await cache.get("books"));
  }
  expect(found).toEqual([["a"], ["a"], null]);
  expect(cache.getMetrics()).toMatchObject({ totalRequests: 3, cacheHits: 2, cacheMisses: 1 });
  // The expired entry was passed over but not removed, so with the clock turned back it is fresh
  // again and only the version decides.
  vi.setSystemTime(start);
  expect(await cache.get("books", { version: "2" })).toBeNull();
  expect(await cache.get("books", { version: "1" })).toEqual(["a"]);
});

test("an entry that is deleted while it is read does not come back", async () => {
  await cache.set("manuscript_b", "old", { ttl: 300 });
  // The read opens its transaction first and puts the entry back with a new access time. The
  // deletion has to wait for that transaction, so it has the last word.
  await Promise.all([cache.get("manuscript_b"), cache.delete("manuscript_b")]);
  expect(await cache.get("manuscript_b")).toBeNull();
});

test("a pattern removes the entries whose keys hold it, and a cleanup the expired ones", async () => {
  const keys = ["analysis_b7_3_x", "analysis_b77_1_x", "genre_analysis_b7"];
  // The entries live 0, 100 and 200 seconds. The pattern, with its closing underscore, fits only
  // the first key; 150 seconds later the second has expired and the third has 50 seconds left.
  for (const [index, key] of keys.entries()) await cache.set(key, index, { ttl: index * 100 });
  await cache.deletePattern("analysis_b7_");
  vi.setSystemTime(Date.now() + 150_000);
  await cache.cleanup();
  const database = await openDB("VantorelCache");
  expect(await database.getAllKeys("cache")).toEqual(["genre_analysis_b7"]);
});

test("what the database can't hold is kept as plain data", async () => {
  // A function can't be cloned into the database, and the JSON copy leaves it out.
  await cache.set("book", { title: "A", open: () => {} }, { ttl: 300 });
  expect(await cache.get("book")).toEqual({ title: "A" });
});

test("a page without a database works, and has a cache as soon as there is one", async () => {
  const { indexedDB } = globalThis;
  vi.stubGlobal("indexedDB", undefined);
  const late = new CacheService();
  // This does nothing, and the failed opening is not remembered, so the later `set` can open the
  // database.
  await late.set("a", 1, { ttl: 300 });
  expect(await late.get("a")).toBeNull();
  vi.stubGlobal("indexedDB", indexedDB);
  await late.set("a", 1, { ttl: 300 });
  expect(await late.get("a")).toBe(1);
});
