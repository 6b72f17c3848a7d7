/*
 * Checks on one document which paragraphs count as headings, and with what level and position.
 */
import { expect, test } from "vitest";
import { schema } from "../schema";
import { collectHeadings } from "./headings";

test("headings come from the outline level or else the style's name, also out of tables", () => {
  const paragraph = (text: string, attrs: object) =>
    schema.node("paragraph", attrs, schema.text(text));
  const cell = schema.node("tableCell", null, paragraph("In a cell", { styleId: "heading3" }));
  // Four must be left out: level 9 overrules the style's name, "Heading10" has two digits,
  // "Heading0" gives -1, and blanks are no title.
  const doc = schema.node("doc", null, [
    paragraph(" One ", { styleId: "Heading1" }),
    paragraph("Body text", { styleId: "Heading1", outlineLevel: 9 }),
    paragraph("Ten", { styleId: "Heading10" }),
    paragraph("Zero", { styleId: "Heading0" }),
    paragraph("  ", { outlineLevel: 0 }),
    schema.node("table", null, schema.node("tableRow", null, cell)),
    paragraph("Own level", { styleId: "Normal", outlineLevel: 0 }),
  ]);
  // The five paragraphs before the table take 7 + 11 + 5 + 6 + 4 = 33 positions; table, row and
  // cell open with one each, which gives 36.
  expect(collectHeadings(doc)).toEqual([
    { text: "One", level: 0, pmPos: 0 },
    { text: "In a cell", level: 2, pmPos: 36 },
    { text: "Own level", level: 0, pmPos: 50 },
  ]);
});
