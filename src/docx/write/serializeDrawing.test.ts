/*
 * Checks the exact XML that pictures, shapes and their smaller elements are written as. Whole
 * pictures go through `write`, which lays a change over one base image; the small serializers are
 * called directly and compared in a table. Shapes are written whole, but only the pieces that tell
 * a text box from another shape are compared.
 */
import { expect, test, vi } from "vitest";
import type { Image, Shape } from "../../model/drawing";
import {
  serializeDrawingContent,
  serializeFill,
  serializeOutline,
  serializePosition,
  serializeTransform,
  serializeWrap,
} from "./serializeDrawing";
import { serializeShapeContent } from "./serializeParagraph";

const size = { width: 7, height: 8 };
/**
 * It has no id, title or file name and only one distance, so that the defaults for all of these
 * show in the output.
 */
const image: Image = { type: "image", rId: "rId1", size, wrap: { type: "inline", distT: 3 } };
const write = (change: Partial<Image>) =>
  serializeDrawingContent({ type: "drawing", image: { ...image, ...change } });

// The picture has two ids: without one of its own, the frame counts from 1 and the picture inside
// from 0, which also gives the names "Picture 1" and "image0". The alt text must come out escaped
// in both places.
test("a picture in the text", () => {
  const drawing = "http://schemas.openxmlformats.org/drawingml/2006";
  expect(write({ alt: "<", decorative: true })).toBe(
    [
      '<w:drawing><wp:inline distT="3" distB="0" distL="0" distR="0">',
      '<wp:extent cx="7" cy="8"/><wp:effectExtent l="0" t="0" r="0" b="0"/>',
      '<wp:docPr id="1" name="Picture 1" descr="&lt;" hidden="1"/>',
      `<wp:cNvGraphicFramePr><a:graphicFrameLocks xmlns:a="${drawing}/main" noChangeAspect="1"/></wp:cNvGraphicFramePr>`,
      `<a:graphic xmlns:a="${drawing}/main"><a:graphicData uri="${drawing}/picture"><pic:pic xmlns:pic="${drawing}/picture">`,
      '<pic:nvPicPr><pic:cNvPr id="0" name="image0" descr="&lt;"/><pic:cNvPicPr/></pic:nvPicPr>',
      '<pic:blipFill><a:blip r:embed="rId1"/><a:stretch><a:fillRect/></a:stretch></pic:blipFill>',
      '<pic:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="7" cy="8"/></a:xfrm>',
      '<a:prstGeom prst="rect"><a:avLst/></a:prstGeom></pic:spPr></pic:pic></a:graphicData></a:graphic>',
      "</wp:inline></w:drawing>",
    ].join(""),
  );
});

// Each change replaces whole fields of the base image, so a new `wrap` also loses its distT of 3.
// In the first case that 3 is still there, and the padding of 0 has to win over it: zero is a
// value, not a gap.
test.each<[what: string, change: Partial<Image>, part: string]>([
  [
    "padding comes before distance",
    { padding: { left: 0, top: 0, right: 0, bottom: 0 } },
    'distT="0"',
  ],
  ["behind the text", { wrap: { type: "behind" } }, 'behindDoc="1" locked="0"'],
  [
    "floating without a place",
    { wrap: { type: "square" } },
    '<wp:positionV relativeFrom="paragraph"><wp:posOffset>0<',
  ],
  ["a link to a file", { linked: true }, '<a:blip r:link="rId1"/>'],
])("a picture %s", (_what, change, part) => expect(write(change)).toContain(part));

test("a picture without a relationship is left out rather than shown as another", () => {
  // The warning is expected here, so it is kept out of the test output.
  vi.spyOn(console, "warn").mockReturnValue();
  expect(write({ rId: "" })).toBe("");
});

// The rows call the serializers while the table is being built, before any of its tests run. Among
// the edge cases, an alignment wins over an offset of 5, and a width of 0 is still written. The
// tiny rotation comes to about half a unit below zero, which rounds to negative zero and must be
// written as "0". An angle of 90 degrees becomes 90 × 60000 = 5400000.
test.each([
  [serializeWrap({ type: "square" }), '<wp:wrapSquare wrapText="bothSides"/>'],
  [serializeWrap({ type: "topAndBottom" }), "<wp:wrapTopAndBottom/>"],
  [serializeWrap({ type: "inFront" }), "<wp:wrapNone/>"],
  [
    serializePosition({
      horizontal: { relativeTo: "page", alignment: "center", posOffset: 5 },
      vertical: { relativeTo: "page", posOffset: -5 },
    }),
    '<wp:positionH relativeFrom="page"><wp:align>center</wp:align></wp:positionH><wp:positionV relativeFrom="page"><wp:posOffset>-5</wp:posOffset></wp:positionV>',
  ],
  [
    serializeTransform({ size, transform: { rotation: -0.5 / 60000, flipV: true } }),
    '<a:xfrm rot="0" flipV="1"><a:off x="0" y="0"/><a:ext cx="7" cy="8"/></a:xfrm>',
  ],
  [serializeOutline({}), ""],
  [serializeOutline({ width: 0, style: "solid" }), '<a:ln w="0"/>'],
  [
    serializeOutline({ style: "dash", color: { rgb: "#111111" } }),
    '<a:ln><a:solidFill><a:srgbClr val="111111"/></a:solidFill><a:prstDash val="dash"/></a:ln>',
  ],
  [serializeFill(undefined), "<a:noFill/>"],
  [serializeFill({ type: "solid" }), ""],
  [
    serializeFill({ type: "gradient", gradient: { type: "linear", angle: 90, stops: [] } }),
    '<a:gradFill><a:gsLst></a:gsLst><a:lin ang="5400000" scaled="1"/></a:gradFill>',
  ],
])("%s", (xml, expected) => expect(xml).toBe(expected));

test.each<[what: string, shape: Partial<Shape>, parts: string]>([
  ["a shape", { shapeType: "star5" }, '<wps:cNvSpPr/> id="1" name="Shape 1" <wps:bodyPr/>'],
  [
    "a text box",
    {
      shapeType: "textBox",
      textBody: { content: [{ type: "paragraph", content: [] }], anchor: "middle" },
    },
    '<wps:cNvSpPr txBox="1"/> id="1" name="TextBox 1" <wps:txbx><w:txbxContent><w:p></w:p></w:txbxContent></wps:txbx><wps:bodyPr rot="0" vert="horz" anchor="ctr"/>',
  ],
])("%s", (_what, shape, parts) => {
  // The empty shapeType only satisfies the type; each row puts its own over it.
  const xml = serializeShapeContent({
    type: "shape",
    shape: { type: "shape", shapeType: "", size, ...shape },
  });
  // The group for the text box is optional, so one pattern fits shapes with and without text. A
  // pattern that finds nothing adds an empty string to the joined text, which then differs from
  // the expected one.
  const found = [/<wps:cNvSpPr.*?\/>/, /id="1" name="[^"]*"/, /(<wps:txbx>.*)?<wps:bodyPr.*?\/>/];
  expect(found.map((part) => part.exec(xml)?.[0]).join(" ")).toBe(parts);
});
