/*
 * Types a letter into a painted page once for each effect style, and checks how many effect
 * elements appear, where their common middle lies and that they all go away. Effects come and go
 * with time, so their number is polled.
 */
import { expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { p } from "../../schema/testDocs";
import { getTextBox } from "../geometry/paintedRuns";
import { openPages } from "../pagesFixture";
import type { CursorEffectsConfig } from "../pipeline/cursorEffectsConfig";

const findEffects = () => [...document.querySelectorAll(".cursor-effect")];

/** The middle of everything that is shown. */
function findMiddle(): { x: number; y: number } {
  const boxes = findEffects().map((effect) => effect.getBoundingClientRect());
  // The middle of the box around all effects: lefts 10 and 20 with rights 14 and 30 give 20.
  const getMiddle = (from: number[], to: number[]) => (Math.min(...from) + Math.max(...to)) / 2;
  return {
    x: getMiddle(
      boxes.map(({ left }) => left),
      boxes.map(({ right }) => right),
    ),
    y: getMiddle(
      boxes.map(({ top }) => top),
      boxes.map(({ bottom }) => bottom),
    ),
  };
}

test.each<[CursorEffectsConfig["style"], number]>([
  ["particle", 6],
  ["ripple", 1],
  ["glow", 1],
  ["ink", 1],
  ["typewriter", 1],
])("a typed letter has its %s effect, which leaves nothing behind", async (style, count) => {
  const cursorEffectsConfig = { enabled: true, style, speedMode: "adaptive" } as const;
  const editor = await openPages([p({}, "ab")], { cursorEffectsConfig, zoom: 2 });
  await expect.poll(findEffects).not.toHaveLength(0); // those of the first text
  await expect.poll(findEffects).toHaveLength(0);
  // Between the two letters, so the typed one has index 1 in the text.
  editor.setSelection(2);
  await userEvent.keyboard("M");
  await expect.poll(findEffects).toHaveLength(count);

  const middle = findMiddle();
  const text = document.querySelector(".layout-run-text")?.firstChild;
  if (!(text instanceof Text)) throw new Error("Nothing is painted.");
  const letter = getTextBox(text, 1, 2);
  // The typewriter effect is centred on the letter, the others on its right edge, where the caret
  // now stands.
  expect(middle.x).toBeCloseTo(
    style === "typewriter" ? letter.x + letter.width / 2 : letter.right,
    0,
  );
  expect(middle.y).toBeCloseTo(letter.y + letter.height / 2, 0);

  await expect.poll(findEffects).toHaveLength(0);
  // Also catches elements left without the effect class, and fails if the container is absent.
  expect(document.querySelector(".cursor-effects-container")?.childElementCount).toBe(0);
});
