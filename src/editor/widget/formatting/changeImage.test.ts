/*
 * Checks how turning and flipping rewrite a picture's transform, and that each wrapping option
 * survives being written to the model and read back.
 */
import { expect, test } from "vitest";
import { schema } from "../../schema/schema";
import { convertModelImage } from "../../state/convert/drawingToNode";
import { createImage } from "../../state/convert/nodeToDrawing";
import { WRAP_OPTIONS } from "../../ui/toolbar/image/imageOptions";
import { attrsOfWrapping, changeTransform } from "./changeImage";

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

test.each(WRAP_OPTIONS)("$label: a picture looks as it will when it is read again", ({ value }) => {
  const wrapping = attrsOfWrapping(value);
  const shown = schema.nodes.image.create({ src: "data:,", width: 90, height: 60, ...wrapping });
  // `position` and `cssFloat` are left out of the comparison; all other wrapping attributes must
  // come back unchanged.
  const { position: _, cssFloat: __, ...look } = wrapping;
  expect(convertModelImage(createImage(shown)).attrs).toMatchObject(look);
});
