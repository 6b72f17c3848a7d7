/*
 * Checks which edits the spawner answers and how strong the effect is. Time is faked, so the gaps
 * between edits are exact and decide both the throttling and the measured typing speed.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { CursorEffectsConfig } from "../pipeline/cursorEffectsConfig";
import { EffectSpawner } from "./EffectSpawner";

const CONFIG: CursorEffectsConfig = { enabled: true, style: "ripple", speedMode: "adaptive" };
const CARET = { x: 10, y: 20, height: 16, pageIndex: 0 };

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** Tells the effects of changes so many milliseconds apart. */
function type(count: number, interval: number, config = CONFIG) {
  // Edit 0 counts as seen, and the edits below start at 1, so each of them is new.
  const spawner = new EffectSpawner(0);
  return Array.from({ length: count }, (_, index) => {
    vi.advanceTimersByTime(interval);
    const edit = { insertedRange: null, caretPosition: CARET, pagesContainer: null };
    return spawner.spawn(config, { ...edit, editSeq: index + 1 });
  });
}

// The count within two seconds is scaled to a minute: 4 presses make 120, below 150 and so low; 5
// make exactly 150, already medium; 11 make 330; 12 make 360, above 350 and so high.
test.each([
  ["low", 4, "adaptive"],
  ["medium", 5, "adaptive"],
  ["medium", 11, "adaptive"],
  ["high", 12, "adaptive"],
  ["medium", 12, "consistent"],
] as const)(
  "the effect is %s after %s key presses in two seconds (%s)",
  (intensity, count, speedMode) => {
    // Ids start at 0, and y is the middle of the caret: 20 + 16 / 2 = 28.
    const last = type(count, 100, { ...CONFIG, speedMode }).at(-1);
    expect(last).toEqual({ id: count - 1, style: "ripple", x: 10, y: 28, intensity });
  },
);

test("a change has its effect once, when the caret is drawn and the last one is long enough ago", () => {
  const spawner = new EffectSpawner(4);
  const spawnAfter = (ms: number, editSeq: number, caretPosition: typeof CARET | null = CARET) => {
    vi.advanceTimersByTime(ms);
    const edit = { insertedRange: null, pagesContainer: null, caretPosition, editSeq };
    return spawner.spawn(CONFIG, edit)?.id;
  };
  // Edit 5 is refused without a caret but stays unseen, so it still gets id 0 five milliseconds
  // later. Edit 6 fails after 10 ms and succeeds at exactly 20.
  expect(spawnAfter(0, 4)).toBeUndefined();
  expect(spawnAfter(50, 5, null)).toBeUndefined();
  expect(spawnAfter(5, 5)).toBe(0);
  expect(spawnAfter(10, 6)).toBeUndefined();
  expect(spawnAfter(10, 6)).toBe(1);
  expect(spawnAfter(50, 6)).toBeUndefined();
});
