/*
 * Closes a fake window whose page holds on to its words for a given time, and measures after how
 * many seconds it really closes. The author's answers to the question come from a list that each
 * case fills anew.
 */
import { EventEmitter } from "node:events";
import type { BrowserWindow } from "electron";
import { afterEach, expect, test, vi } from "vitest";
import { waitForWords } from "./waitForWords";

const { answers } = vi.hoisted(() => ({ answers: [] as number[] }));
vi.mock("electron", () => ({
  app: { on: () => {}, removeListener: () => {} },
  dialog: { showMessageBox: async () => ({ response: answers.shift() }) },
}));

afterEach(() => void vi.useRealTimers());

const [LEAVE, STAY] = [0, 1];

test.each([
  ["as soon as the words have arrived", 1000, [], [1]],
  ["when the author gives them up", Infinity, [LEAVE], [15]],
  ["not while the author wants to stay", Infinity, [STAY, LEAVE], [null, 15]],
])("a window closes %s", async (_when, arriveAfterMs, given, closings) => {
  vi.useFakeTimers();
  answers.splice(0, answers.length, ...given);
  const arriveAt = Date.now() + arriveAfterMs;
  let closedAt: number | null = null;
  const webContents = new EventEmitter();
  const window = Object.assign(new EventEmitter(), {
    webContents,
    isDestroyed: () => closedAt !== null,
    close() {
      let isOverruled = false;
      const preventDefault = () => {
        isOverruled = true;
      };
      // As in Electron, a page that objects keeps the window open unless the listener prevents its
      // objection. Each retry by waitForWords comes through here again.
      if (Date.now() < arriveAt) webContents.emit("will-prevent-unload", { preventDefault });
      if (isOverruled || Date.now() >= arriveAt) closedAt = Date.now();
    },
  });
  waitForWords(window as unknown as BrowserWindow);
  // After Stay the patience starts afresh: the first 20 s end with the window open, and the second
  // attempt asks again 15 s after its own start.
  for (const seconds of closings) {
    const start = Date.now();
    window.close();
    await vi.advanceTimersByTimeAsync(20_000);
    // Stays null while the window is open.
    expect(closedAt && (closedAt - start) / 1000).toBe(seconds);
  }
});
