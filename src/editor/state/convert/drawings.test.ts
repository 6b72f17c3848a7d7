/*
 * Checks that drawings survive the way from the model into editor nodes and back. Some tests look
 * at the node in between, for the float and the position that the editor shows. Others compare the
 * record that comes back with the one that went in, or start from a node made in the editor, with
 * no record behind it.
 */
import { expect, test } from "vitest";
import type { DrawingWrap, Image, Shape } from "../../../model/drawing";
import { schema } from "../../schema/schema";
import { convertModelImage, convertShape } from "./drawingToNode";
import { convertRunContent } from "./inlineToNodes";
import { inlinesOfNode } from "./nodesToInline";
import { createImage, createShapeRun } from "./nodeToDrawing";

/**
 * EMU in a pixel: 914400 to the inch, divided by 96.
 */
const PIXEL = 9525;
const image = (more: Partial<Image> = {}): Image => ({
  type: "image",
  rId: "rId1",
  size: { width: 96 * PIXEL, height: 48 * PIXEL },
  wrap: { type: "inline" },
  ...more,
});

test.each<[string, Partial<DrawingWrap>, string | undefined, string]>([
  ["in the line", { type: "inline" }, "left", "inline none"],
  ["text on both sides", { wrapText: "bothSides" }, "center", "block none"],
  ["at the right", { wrapText: "bothSides" }, "right", "float right"],
  ["text on its left", { wrapText: "left" }, undefined, "float right"],
  ["behind the text", { type: "behind" }, "left", "block none"],
])("a picture %s", (_what, wrap, alignment, expected) => {
  const position = { horizontal: { relativeTo: "column", alignment } };
  // Square wrapping is the base, so a row that names no type of its own tests a picture that can
  // float.
  const node = convertModelImage(image({ wrap: { type: "square", ...wrap }, position }));
  expect(`${node.attrs.displayMode} ${node.attrs.cssFloat}`).toBe(expected);
});

test("a picture comes back with all that the editor shows of it", () => {
  // The offset of -7 EMU is far less than a pixel and would be lost if positions were rounded to
  // pixels. The rotation of -90.5 is not a quarter turn, so no shift applies to it.
  const shown = image({
    src: "data:,",
    alt: "a",
    title: "b",
    wrap: { type: "tight", wrapText: "left", distT: 0, distB: PIXEL, distL: 0, distR: 2 * PIXEL },
    position: {
      horizontal: { relativeTo: "page", posOffset: -7 },
      vertical: { relativeTo: "margin", alignment: "top" },
    },
    transform: { rotation: -90.5, flipV: true },
    outline: { width: 2 * PIXEL, color: { rgb: "FF0000" }, style: "dash" },
  });
  expect(createImage(convertModelImage(shown))).toEqual(shown);
});

test("a picture on its side has its own corner in the editor, and in the file that of its frame", () => {
  const at = (horizontal: number, vertical: number) => ({
    horizontal: { relativeTo: "page", posOffset: horizontal * PIXEL },
    vertical: { relativeTo: "page", posOffset: vertical * PIXEL },
  });
  // Half the difference of the sides is (96 - 48) / 2 = 24 pixels, so 50 and 50 become 74 and 26.
  // The way back must take off the same amount, or the picture would wander with each save.
  const turned = image({ transform: { rotation: 90 }, position: at(50, 50) });
  const node = convertModelImage(turned);
  expect(node.attrs.position).toMatchObject(at(74, 26));
  expect(createImage(node).position).toEqual(turned.position);
});

test("a pasted picture without a size is saved as large as it is shown", () => {
  const pasted = schema.nodes.image.create({ src: "data:," });
  expect(createImage(pasted).size).toEqual({ width: 100 * PIXEL, height: 100 * PIXEL });
});

test("a gradient comes back, and a broken one as a plain colour", () => {
  const shape: Shape = {
    type: "shape",
    shapeType: "ellipse",
    size: { width: 10 * PIXEL, height: 20 * PIXEL },
    fill: {
      type: "gradient",
      gradient: { type: "linear", angle: 45, stops: [{ position: 0, color: { rgb: "FF0000" } }] },
    },
    outline: { width: PIXEL, color: { rgb: "00FF00" }, style: "solid" },
  };
  const node = convertShape(shape);
  expect(createShapeRun(node).content).toEqual([{ type: "shape", shape }]);

  // This is valid JSON, but its stop has neither position nor colour, so catching parse errors
  // alone would not be enough.
  const broken = schema.nodes.shape.create({ ...node.attrs, gradientStops: "[{}]" });
  const fill = { type: "solid", color: { rgb: "000000" } };
  expect(createShapeRun(broken).content).toMatchObject([{ shape: { fill } }]);
});

test("an object that cannot be shown comes back also where it is pasted", () => {
  const object = {
    type: "rawXml",
    xml: '<w:object><v:shape style="width:9pt;height:9pt"/></w:object>',
  } as const;
  const [node] = convertRunContent(object, []);
  // Nothing here leads back to the paragraph that held the object, so the node itself must carry
  // the XML.
  const context = { inherited: undefined, isMove: () => false };
  expect(inlinesOfNode(node!, context)).toMatchObject([{ item: object }]);
});
