import type { Attrs } from "prosemirror-model";
import { expect, test } from "vitest";
import type { NodeName } from "./base/editorSchema";
import { schema } from "./schema";

/** The name and attributes of the element that a node gives, without those that are not set. */
function element(name: NodeName, attrs: Attrs) {
  const type = schema.nodes[name];
  // `src` is there for the picture, so that its cases need not name one. `create` ignores
  // attributes that a type does not declare, and a case can still set its own because it is spread
  // last.
  const spec = type.spec.toDOM?.(type.create({ src: "a.png", ...attrs }));
  const [tag, attributes = {}] = Array.isArray(spec) ? spec : [];
  // Null means that an attribute is not written, as in the toolkit's own rendering. Zero is a
  // value and stays: the text box expects "data-margin-top" to be 0.
  const set = Object.entries(attributes).filter(([, value]) => value !== null);
  return { tag, ...Object.fromEntries(set) };
}

const NO_SPACING = "margin-top: 0px; margin-bottom: 0px; margin-left: 0px; margin-right: 0px";
const WRAPPING = "word-wrap: break-word; overflow-wrap: break-word; overflow: hidden";

// Lengths in the document become whole pixels at 15 twips each: a row height of 360 gives 24px, a
// left margin of 108 gives 7.2 and so 7px. A table width of type "pct" counts fiftieths of a
// percent, so 2500 is 50%. A border size of 12 eighths is 1.5 points or 2px. The header cell is
// 150px wide from its `colwidth` of 100 and 50, which wins over its `width` of 40.
test.each<[string, NodeName, Attrs, Attrs]>([
  ["an empty paragraph", "paragraph", {}, { tag: "p", style: `${NO_SPACING}; text-indent: 0px` }],
  [
    "a list item that ends a section",
    "paragraph",
    { numPr: { numId: 2, ilvl: 1 }, listNumFmt: "upperLetter", sectionBreakType: "nextPage" },
    {
      class: "docx-list-numbered docx-list-upper-alpha docx-list-level-1 docx-section-break",
      style: expect.stringContaining("margin-left: 96px"),
    },
  ],
  [
    "a paragraph out of its style's list",
    "paragraph",
    { numPr: { numId: 0 } },
    { style: `${NO_SPACING}; text-indent: 0px` },
  ],
  [
    "a picture with one size",
    "image",
    { width: 40 },
    { width: 40, class: "docx-image", style: "width: 40px; max-width: 100%; height: auto" },
  ],
  [
    "a picture floating right",
    "image",
    { displayMode: "float", cssFloat: "right", distTop: 3, borderWidth: 2 },
    {
      class: "docx-image docx-image-float docx-image-float-right",
      style:
        "max-width: 100%; height: auto; float: right; margin: 3px 0px 0px 12px; border: 2px solid #000000",
    },
  ],
  [
    "a text box without margins or outline",
    "textBox",
    { marginTop: 0, marginRight: 0, marginBottom: 0, marginLeft: 0, verticalAlign: "bottom" },
    {
      "data-margin-top": 0,
      style: expect.stringContaining(
        "border: 1px solid var(--doc-border, #d1d5db); padding: 0px 0px 0px 0px; display: flex; flex-direction: column; justify-content: flex-end;",
      ),
    },
  ],
  [
    "a shape with shadow and glow",
    "shape",
    { shadowColor: "red", glowColor: "blue", glowRadius: 5 },
    {
      style: expect.stringMatching(
        /filter: drop-shadow\(2px 2px 4px red\) drop-shadow\(0 0 5px blue\)$/,
      ),
    },
  ],
  [
    "a table of half the width",
    "table",
    { width: 2500, widthType: "pct", justification: "right" },
    {
      style: "border-collapse: collapse; width: 50%; table-layout: fixed; margin-left: auto",
    },
  ],
  ["a row", "tableRow", { height: 360 }, { tag: "tr", style: "height: 24px" }],
  [
    "a plain cell",
    "tableCell",
    {},
    { tag: "td", class: "docx-table-cell", style: `padding: 7px 7px; ${WRAPPING}` },
  ],
  [
    "a header cell with all there is",
    "tableHeader",
    {
      colspan: 2,
      colwidth: [100, 50],
      width: 40,
      margins: { left: 108 },
      borders: {
        top: { style: "single", size: 12, color: { rgb: "FF0000" } },
        left: { style: "nil" },
      },
      textDirection: "btLr",
      verticalAlign: "center",
      backgroundColor: "EEEEEE",
    },
    {
      colspan: 2,
      "data-valign": "center",
      "data-bgcolor": "EEEEEE",
      style:
        `font-weight: bold; padding: 0px 0px 0px 7px; ${WRAPPING}; width: 150px; ` +
        "border-top: 2px solid #FF0000; border-bottom: none; border-left: none; border-right: none; " +
        "writing-mode: vertical-lr; transform: rotate(180deg); vertical-align: middle; " +
        "background-color: #EEEEEE",
    },
  ],
])("%s as an element", (_what, name, attrs, expected) => {
  // Compares only what a case names, so a row need not list every attribute of its element.
  expect(element(name, attrs)).toMatchObject(expected);
});

test.each([
  [{ fieldType: "PAGE" }, "{page}"],
  [{ fieldType: "TOC" }, "{TOC}"],
  [{ fieldType: "PAGE", displayText: "7" }, "7"],
  [{ fieldType: "MERGEFIELD", instruction: " mergefield Client \\* MERGEFORMAT" }, "«Client»"],
])("the field %j reads %s", (attrs, text) => {
  // The output is an array, so the text must be one whole entry of it and not just part of one. A
  // display text wins over the placeholder in braces, and a merge field shows the name from its
  // instruction, here despite the leading space and small letters.
  expect(schema.nodes.field.spec.toDOM?.(schema.nodes.field.create(attrs))).toContain(text);
});
