/*
 * Checks what becomes of the content of a header: which paragraphs turn into blocks, what their
 * runs look like, how much height they take, and when there is no header at all. The helpers build
 * small documents whose runs share one formatting, so that the expected runs can share one look.
 */
import { beforeAll, expect, test } from "vitest";
import type { BlockContent } from "../model/document";
import type { Image } from "../model/drawing";
import type { Paragraph, ParagraphContent, Run, RunContent } from "../model/paragraph";
import { convertHeaderFooterToContent } from "./headerFooterContent";
import { stubCanvas } from "./stubCanvas";

beforeAll(stubCanvas);

const run = (...content: RunContent[]): Run => ({
  type: "run",
  content,
  formatting: { fontSize: 24, bold: true, underline: { style: "wave" } },
});
const text = (content: string) => run({ type: "text", text: content });
const paragraph = (...content: ParagraphContent[]): Paragraph => ({
  type: "paragraph",
  content,
});
const convert = (...content: BlockContent[]) =>
  convertHeaderFooterToContent({ type: "header", hdrFtrType: "default", content }, 300);
const field = (fieldType: string, result: string): ParagraphContent => ({
  type: "simpleField",
  instruction: fieldType,
  fieldType,
  content: [text(result)],
});

/**
 * The size is stored in half-points, so 24 becomes 12. The underline is not part of this, because
 * the page number field is expected without it.
 */
const look = { fontSize: 12, bold: true };

test("a header keeps its text, its breaks and its page numbers", () => {
  const change = { id: 1, author: "" };
  const link: ParagraphContent = {
    type: "hyperlink",
    href: "https://a.b",
    children: [text("link")],
  };
  const header = convert(
    paragraph(),
    {
      ...paragraph(text("Page "), field("PAGE", "7"), field("DATE", "today"), link),
      formatting: { alignment: "both" },
    },
    paragraph(run({ type: "tab" }, { type: "break", breakType: "page" })),
    paragraph({ type: "insertion", info: change, content: [text("new")] }),
  );
  // Four paragraphs go in and two blocks come out: the empty one and the one with only an
  // insertion are dropped, and the ids count the blocks that remain. PAGE stays a field and loses
  // its stored 7, while DATE becomes the text it held. The page break turns into a line break.
  expect(header?.blocks).toEqual([
    {
      kind: "paragraph",
      id: "0",
      attrs: { alignment: "justify" },
      runs: [
        { kind: "text", text: "Page ", underline: true, ...look },
        { kind: "field", fieldType: "PAGE", fallback: "1", ...look },
        { kind: "text", text: "today", underline: true, ...look },
        { kind: "text", text: "link", underline: true, ...look },
      ],
    },
    {
      kind: "paragraph",
      id: "1",
      runs: [{ kind: "tab", underline: true, ...look }, { kind: "lineBreak" }],
    },
  ]);
});

test("a picture with a place of its own takes no room", () => {
  // At 9525 units to the pixel, this is a picture of 96 by 100.
  const image: Image = {
    type: "image",
    rId: "",
    size: { width: 914400, height: 952500 },
    wrap: { type: "inline" },
  };
  const placed = { ...image, position: { horizontal: { relativeTo: "page", alignment: "right" } } };
  const drawing = (picture: Image) => paragraph(run({ type: "drawing", image: picture }));
  // Standing in the line, the picture sets the height of the header.
  expect(convert(drawing(image))?.height).toBe(100);

  const header = convert(drawing(placed));
  // Only the line that holds the picture counts now, though the run below keeps its full size.
  expect(header?.height).toBeLessThan(20);
  expect(header?.blocks[0]?.runs).toEqual([
    {
      kind: "image",
      src: "",
      width: 96,
      height: 100,
      position: { horizontal: { relativeTo: "page", align: "right" } },
    },
  ]);
});

// A table gives no block here, so a header with nothing else counts as empty.
test.each([
  ["nothing", []],
  ["an empty paragraph", [paragraph()]],
  ["a table", [{ type: "table", rows: [] } satisfies BlockContent]],
])("there is no header of %s", (_what, content) => expect(convert(...content)).toBeUndefined());
