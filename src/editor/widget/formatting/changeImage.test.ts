import { expect, test } from "vitest";
import { changeTransform } from "./changeImage";

test.each([
  [null, "rotateCW", "rotate(90deg)"],
  ["rotate(270deg)", "rotateCW", null],
  ["rotate(-100deg) scaleX(-1)", "rotateCW", "rotate(-10deg) scaleX(-1)"],
  ["rotate(45.5deg)", "rotateCCW", "rotate(315.5deg)"],
  ["rotate(90deg) scaleX(-1)", "flipH", "rotate(90deg)"],
  ["scaleX(-1)", "flipV", "scaleX(-1) scaleY(-1)"],
] as const)("%s after %s is %s", (before, change, after) => {
  expect(changeTransform(before, change)).toBe(after);
});
