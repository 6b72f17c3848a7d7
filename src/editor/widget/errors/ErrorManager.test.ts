/*
 * Checks on a fake clock how long messages stay in the list, and that clearing the list also stops
 * the timers behind it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ErrorManager } from "./ErrorManager";

beforeEach(() => vi.useFakeTimers({ now: 7 }));
afterEach(() => vi.useRealTimers());

/**
 * Writes the list as ids, with the dismissed ones in brackets.
 */
const show = ({ notifications }: ReturnType<ErrorManager["getSnapshot"]>) =>
  notifications.map(({ id, dismissed }) => (dismissed ? `(${id})` : id)).join(" ");

test("errors stay, and all else goes by itself", () => {
  const manager = new ErrorManager();
  const seen: string[] = [];
  manager.subscribe(() => seen.push(`${Date.now()}: ${show(manager.getSnapshot())}`));
  manager.showError("Not saved");
  manager.showInfo("Saved");
  vi.runAllTimers();
  // The info is dismissed at 7 + 5000 and removed 300 ms later.
  expect(seen).toEqual([
    "7: error-1-7",
    "7: error-1-7 error-2-7",
    "5007: error-1-7 (error-2-7)",
    "5307: error-1-7",
  ]);

  manager.showWarning("Slow");
  manager.dismiss("error-1-7");
  manager.clearAll();
  // Empties the record after `clearAll`, so a timer left over from the warning or the dismissed
  // error would show up in it.
  seen.length = 0;
  vi.runAllTimers();
  expect(seen).toEqual([]);
});
