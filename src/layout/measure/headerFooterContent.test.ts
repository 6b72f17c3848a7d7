/*
 * Checks that stored header content becomes flow blocks with the look of its styles, numbered ids
 * and a height in which freely placed pictures do not count. Small builders make the least stored
 * content that a case needs, and `convert` sends it through conversion and measuring in one call.
 * Measuring text needs a canvas, so a stub of it is put in place before the tests run.
 */
import { beforeAll, expect, test } from "vitest";
import type { BlockContent } from "../../model/document";
import type { Image } from "../../model/drawing";
import type { Paragraph, ParagraphContent, Run, RunContent } from "../../model/paragraph";
import type { FlowOptions } from "../flow/flowOptions";
import { convertHeaderFooterToContent } from "./headerFooterContent";
import { stubCanvas } from "./stubCanvas";

beforeAll(stubCanvas);

const run = (...content: RunContent[]): Run => ({ type: "run", content });
const text = (content: string) => run({ type: "text", text: content });
const paragraph = (...content: ParagraphContent[]): Paragraph => ({ type: "paragraph", content });
/**
 * Makes a new header record at each call. Conversions are remembered by that record, so no test
 * gets blocks that were converted for another one.
 */
const convert = (content: BlockContent[], options?: FlowOptions) =>
  convertHeaderFooterToContent({ type: "header", hdrFtrType: "default", content }, 300, options);

test("a header looks as its styles say, and has no places in the text", () => {
  const pageNumber: ParagraphContent = {
    type: "simpleField",
    instruction: "PAGE",
    fieldType: "PAGE",
    content: [text("7")],
  };
  const title = { ...paragraph(text("Page "), pageNumber), formatting: { styleId: "Header" } };
  const cell = { type: "tableCell", content: [paragraph(text("in"))] } as const;
  const header = convert([title, { type: "table", rows: [{ type: "tableRow", cells: [cell] }] }], {
    styles: {
      styles: [
        {
          styleId: "Header",
          type: "paragraph",
          pPr: { alignment: "right" },
          rPr: { fontSize: 24 },
        },
      ],
    },
  });
  // The style's size of 24 is in half-points and arrives as 12 points, in the field as well as in
  // the text. The ids are the indexes of the blocks.
  expect(header?.blocks).toMatchObject([
    {
      kind: "paragraph",
      id: "0",
      attrs: { alignment: "right" },
      runs: [
        { kind: "text", text: "Page ", fontSize: 12 },
        { kind: "field", fieldType: "PAGE", fontSize: 12 },
      ],
    },
    { kind: "table", id: "1", rows: [{ cells: [{ blocks: [{ runs: [{ text: "in" }] }] }] }] },
  ]);
  // Searching the JSON text also reaches the paragraphs inside the table cell, at whatever depth
  // they stand.
  expect(JSON.stringify(header?.blocks)).not.toContain("pmStart");
});

test("a picture with a place of its own takes no room", () => {
  const image: Image = {
    type: "image",
    rId: "",
    size: { width: 914400, height: 952500 },
    wrap: { type: "inline" },
  };
  // The wrap type stays inline, so only the position decides that this picture takes no room. The
  // inline one is 952500 / 9525 = 100 pixels high and sets the height; without the placed one just
  // an empty line is left.
  const placed = { ...image, position: { horizontal: { relativeTo: "page", alignment: "right" } } };
  const drawing = (picture: Image) => [paragraph(run({ type: "drawing", image: picture }))];
  expect(convert(drawing(image))?.height).toBe(100);
  expect(convert(drawing(placed))?.height).toBeLessThan(20);
});

test("there is no header without content", () => expect(convert([])).toBeUndefined());
