/*
 * Checks the order and limits of the clipboard history, how it reads damaged storage, and the
 * wording of ages. A map stands in for the browser's storage and is emptied before each test.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { clipboardHistoryService } from "./clipboardHistoryService";
import { formatRelative } from "./formatRelative";

const { addEntry, getHistory } = clipboardHistoryService;
const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
});

const listTexts = () => getHistory().map(({ text }) => text);

test("keeps the last 50 different texts, the newest first", () => {
  // The second "a" moves to the front, "a " counts as another text, and the blank one is ignored.
  for (const text of ["a", "b", "a ", "a", " \n"]) addEntry(text);
  expect(listTexts()).toEqual(["a", "a ", "b"]);
  // With 48 more there would be 51, so "b", the oldest, drops out.
  for (let number = 1; number <= 48; number++) addEntry(`${number}`);
  expect(listTexts()).toHaveLength(50);
  expect(listTexts().at(-1)).toBe("a ");
});

test("a long text takes the room of the oldest, and stays however long it is", () => {
  const chapter = "x".repeat(450_000);
  // Together "3…", "a name" and "2…" have 900,008 letters; "1…" would bring them to 1,350,009,
  // above the limit of 1,000,000.
  for (const text of [`1${chapter}`, `2${chapter}`, "a name", `3${chapter}`]) addEntry(text);
  expect(listTexts().map((text) => text.slice(0, 6))).toEqual(["3xxxxx", "a name", "2xxxxx"]);
  // At 1,350,000 letters it is over the limit alone, but the newest is kept and the others go.
  addEntry(chapter.repeat(3));
  expect(listTexts()).toEqual([chapter.repeat(3)]);
});

test.each([
  ["no JSON", "{", []],
  ["no list", "{}", []],
  [
    "a damaged entry",
    `[null, {"id": 1, "text": "a", "timestamp": 1}, {"id": "2", "text": "b", "timestamp": 2}]`,
    ["b"],
  ],
])("%s in the storage does no harm", (_what, value, texts) => {
  stored.set("quilldesk-clipboard-history", value);
  expect(listTexts()).toEqual(texts);
});

// The units are rounded down: 30 seconds are 0 minutes, and 47 hours are one day. A time in the
// future counts as now.
test.each([
  [-5, "just now"],
  [29, "just now"],
  [30, "0m ago"],
  [59 * 60, "59m ago"],
  [60 * 60, "1h ago"],
  [47 * 3600, "yesterday"],
  [6 * 86400, "6d ago"],
])("%i seconds ago is %s", (seconds, text) => {
  expect(formatRelative(Date.now() - seconds * 1000)).toBe(text);
});
