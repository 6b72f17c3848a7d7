/*
 * Checks that changes from several windows add up, and that they outlast a database that is
 * missing or emptied. Each `openWords()` has a memory of its own but shares the database with the
 * others, so a fresh instance shows what was really stored.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { beforeEach, expect, test, vi } from "vitest";
import { KeptValue } from "./KeptValue";

/** What the key-value store holds. */
const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  // A new factory has no databases, so no test sees the words of another.
  vi.stubGlobal("indexedDB", new IDBFactory());
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    removeItem: (key: string) => stored.delete(key),
  });
});

/** The same list, as another window or the next start of the program has it. */
const openWords = () =>
  new KeptValue<readonly string[]>("words", (words) => (Array.isArray(words) ? words : []));
const add = (words: ReturnType<typeof openWords>, word: string) =>
  words.change((before) => [...before, word]);

test("what several windows add is there the next time, with what earlier versions had kept", async () => {
  stored.set("words", `["Ines"]`);
  const windows = [openWords(), openWords()];
  for (const word of ["Bram", "Pell", "Wick"]) {
    for (const [index, words] of windows.entries()) add(words, `${word} ${index}`);
  }
  // No turn at the disk has ended yet, so a window shows its own words and neither "Ines" nor the
  // other window's.
  expect(windows[0]?.getSnapshot().value).toEqual(["Bram 0", "Pell 0", "Wick 0"]);
  await Promise.all(windows.map((words) => words.load()));
  const next = openWords();
  await next.load();
  const { value } = next.getSnapshot();
  expect(value[0]).toBe("Ines");
  const added = ["Bram 0", "Bram 1", "Pell 0", "Pell 1", "Wick 0", "Wick 1"];
  // Which window writes first is left open, hence the sorting.
  expect(value.slice(1).toSorted()).toEqual(added);
  expect(stored.size).toBe(0);
});

test("what the disk refuses or loses is in mind, and written with the next change", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const words = openWords();
  const { indexedDB } = globalThis;
  vi.stubGlobal("indexedDB", undefined);
  add(words, "Ines");
  await words.load();
  expect(words.getSnapshot()).toEqual({ value: ["Ines"], isKept: false });
  vi.stubGlobal("indexedDB", indexedDB);
  // The failed turn left "Ines" among the pending changes, so this turn writes both words.
  add(words, "Bram");
  await words.load();
  expect(words.getSnapshot()).toEqual({ value: ["Ines", "Bram"], isKept: true });

  // The author clears the page's data.
  vi.stubGlobal("indexedDB", new IDBFactory());
  // The database is empty now, so "Pell" is added to the value that the instance remembers from
  // its last successful turn.
  add(words, "Pell");
  await words.load();
  const next = openWords();
  await next.load();
  expect(next.getSnapshot().value).toEqual(["Ines", "Bram", "Pell"]);
});
