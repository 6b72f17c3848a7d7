/*
 * Checks the corner computed for a floating picture, in pixels of the content area. Each row of
 * the table gives a name, the attributes laid over a basic picture run, and the x and y expected.
 */
import { expect, test } from "vitest";
import type { ImageFlowRun } from "../flow/flowBlock";
import { extractFloatingImagesFromParagraph } from "./floatingImagePainting";

/**
 * 914,400 EMU to the inch, divided by 96 pixels to the inch.
 */
const EMU_PER_PIXEL = 9525;

// A picture of 200 × 50 in a column of 600 pixels; its paragraph starts at 300.
test.each<[string, Partial<ImageFlowRun>, number, number]>([
  ["without a place", {}, 0, 300],
  ["floating right", { cssFloat: "right" }, 400, 300],
  [
    "aligned",
    { position: { horizontal: { align: "center" }, vertical: { align: "top" } } },
    200,
    0,
  ],
  [
    "at an offset from the column's corner",
    {
      cssFloat: "right",
      position: {
        horizontal: { posOffset: 30 * EMU_PER_PIXEL },
        vertical: { relativeTo: "margin", posOffset: 0 },
      },
    },
    30,
    0,
  ],
  [
    "at an offset from its paragraph",
    { position: { vertical: { relativeTo: "paragraph", posOffset: 96 * EMU_PER_PIXEL } } },
    0,
    396,
  ],
  [
    "aligned to its paragraph",
    { position: { vertical: { relativeTo: "paragraph", align: "bottom" } } },
    0,
    300,
  ],
])("a floating picture %s", (_where, attrs, x, y) => {
  const run: ImageFlowRun = {
    kind: "image",
    src: "",
    width: 200,
    height: 50,
    wrapType: "square",
    ...attrs,
  };
  const block = { kind: "paragraph" as const, id: "", runs: [run] };
  // Flush right is 600 - 200 = 400, centred is half of that, and 96 pixels below the paragraph's
  // start is 300 + 96 = 396. The match also demands exactly one picture.
  expect(extractFloatingImagesFromParagraph(block, 300, 600)).toMatchObject([{ x, y }]);
});
