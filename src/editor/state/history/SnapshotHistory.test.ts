/*
 * Plays scripts of pushes, pauses, undos and redos against a history of strings and compares the
 * outcome with a compact picture of its stacks. The fake timers drive both the clock that groups
 * pushes and the timeout that ends a step, so a push right after an undo still falls inside that
 * step.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SnapshotHistory } from "./SnapshotHistory";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** Numbers are pauses in milliseconds, capitals are states that are pushed. */
function play(steps: string): string {
  const history = new SnapshotHistory("-");
  history.options = { maxEntries: 3 };
  for (const step of steps.split(" ")) {
    if (/\d/.test(step)) vi.advanceTimersByTime(Number(step));
    else if (step === "undo" || step === "redo" || step === "reset") history[step]();
    else history.push(step);
  }
  // Both stacks print oldest first. In the first case B and C join the entry that holds "-", and D
  // opens one that holds C: "-C[D]".
  const states = (stack: readonly { state: string }[]) => stack.map(({ state }) => state).join("");
  return `${states(history.getUndoStack())}[${history.getSnapshot().state}]${states(history.getRedoStack())}`;
}

test.each([
  ["quick changes are one entry", "A 400 B 400 C 600 D", "-C[D]"],
  ["the oldest entries go", "A 600 B 600 C 600 D 600 E", "BCD[E]"],
  ["there and back", "A 600 B 600 undo 600 undo 600 undo 600 redo", "-[A]B"],
  ["a change after undo", "A 600 B 600 undo 600 C", "-A[C]"],
  ["a quick change after undo", "A 600 B 100 undo 100 C", "-A[C]"],
  ["a change that answers an undo", "A 600 B 600 undo C", "-[C]B"],
  ["a state that is the same", "A 600 B 600 undo 600 A", "-[A]B"],
  ["a change after reset", "A 600 B reset C", "-[C]"],
])("%s", (_what, steps, versions) => expect(play(steps)).toBe(versions));
