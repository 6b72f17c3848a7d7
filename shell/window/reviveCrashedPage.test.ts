/*
 * Crashes a fake page after given spans of life and counts how often it is loaded anew.
 */
import { EventEmitter } from "node:events";
import type { BrowserWindow } from "electron";
import { afterEach, expect, test, vi } from "vitest";
import { reviveCrashedPage } from "./reviveCrashedPage";

afterEach(() => void vi.useRealTimers());

test.each([
  ["in the midst of writing", [60_000], 1],
  ["again while it is loaded anew", [60_000, 500], 2],
  ["at every start", Array(20).fill(500), 3],
])("a page that crashes %s", (_when, lives: number[], loads) => {
  // Comes first because reviveCrashedPage reads the clock as soon as it is called.
  vi.useFakeTimers();
  let loaded = 0;
  const webContents = Object.assign(new EventEmitter(), { reload: () => loaded++ });
  reviveCrashedPage({ webContents } as unknown as BrowserWindow);
  // With 20 lives of 500 ms, the first three crashes reload and the fourth exceeds the limit.
  for (const life of lives) {
    vi.advanceTimersByTime(life);
    webContents.emit("render-process-gone", {}, { reason: "crashed" });
  }
  expect(loaded).toBe(loads);
});
