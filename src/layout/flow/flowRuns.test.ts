/*
 * Checks how single marks turn into run formatting and how a whole paragraph turns into runs. The
 * first test calls `extractRunFormatting` directly; the second goes through `convertParagraph`, so
 * positions, inherited formatting and image scaling are tested together. Both build their input
 * with the editor's own schema, which fills in the attributes that a case leaves out.
 */
import { expect, test } from "vitest";
import { schema } from "../../editor/schema/schema";
import { convertParagraph } from "./flowParagraph";
import { extractRunFormatting } from "./flowRuns";

// Font sizes come in half-points, so 21 gives 10.5, and spacing in twips, so 30 gives 2 pixels.
// The kerning cases bring no font size: they hold because the default size reaches 10 points but
// not 12.
test.each([
  ["strike", { double: true }, { strike: true }],
  [
    "underline",
    { style: "wave", color: { rgb: "FF0000" } },
    { underline: { style: "wave", color: "#FF0000" } },
  ],
  ["textColor", { themeColor: "accent1" }, { color: "#4472C4" }],
  ["textColor", {}, {}],
  ["highlight", { color: "darkBlue" }, { highlight: "#00008B" }],
  ["fontSize", { size: 21 }, { fontSize: 10.5 }],
  ["fontFamily", { hAnsi: "Georgia" }, { fontFamily: "Georgia" }],
  ["footnoteRef", { id: "12" }, { footnoteRefId: 12 }],
  ["footnoteRef", { id: "12", noteType: "endnote" }, {}],
  ["comment", { commentId: 0 }, { commentIds: [0] }],
  [
    "deletion",
    { revisionId: 5, author: "A" },
    { isDeletion: true, changeAuthor: "A", changeRevisionId: 5 },
  ],
  ["allCaps", {}, { caps: "all" }],
  ["characterSpacing", { spacing: 30, kerning: 20 }, { letterSpacing: 2, isKerned: true }],
  ["characterSpacing", { kerning: 24 }, { isKerned: false }],
])("the mark %s with %o", (name, attrs, expected) => {
  // No theme is given, so the `accent1` case rests on the colour that `resolveColor` falls back
  // to.
  expect(extractRunFormatting([schema.mark(name, attrs)], undefined)).toEqual(expected);
});

test("each inline node becomes a run at its own position", () => {
  // The control opens at 15 and takes one position at either end, so its text begins at 16 and the
  // tab behind it at 20.
  const sdt = schema.node("sdt", null, [
    schema.text("in"),
    schema.node("field", { fieldType: "PAGE" }),
  ]);
  const paragraph = schema.node(
    "paragraph",
    { defaultTextFormatting: { fontFamily: { ascii: "Georgia" } } },
    [
      schema.text("a\u{1f600}"),
      schema.node("shape"),
      sdt,
      schema.node("tab"),
      schema.node("field", { fieldType: "NUMPAGES", displayText: "9" }),
      schema.node("field", { fieldType: "AUTHOR" }),
      schema.node("field", {
        displayText: "See Emma",
        parts: [
          { text: "See ", formatting: {} },
          { text: "Emma", formatting: { italic: true } },
        ],
      }),
      schema.node("math"),
      schema.node("hardBreak"),
      schema.node("object", { name: "Chart", width: 40, height: 30 }),
      schema.node("image", { src: "data:,", width: 400, height: 1200 }),
    ],
  );
  const fontFamily = "Georgia";
  // `toMatchObject` compares the length of the list too, so the shape at 14 is shown to give no
  // run. The emoji counts as two, hence 11 to 14 for the first text. The image is scaled by 900 /
  // 1200 both ways, from 400 to 300 wide.
  expect(convertParagraph(paragraph, 10, { pageContentHeight: 900 }).runs).toMatchObject([
    { kind: "text", text: "a\u{1f600}", fontFamily, pmStart: 11, pmEnd: 14 },
    { kind: "text", text: "in", fontFamily, pmStart: 16, pmEnd: 18 },
    { kind: "field", fieldType: "PAGE", pmStart: 18, pmEnd: 19 },
    { kind: "tab", fontFamily, pmStart: 20, pmEnd: 21 },
    { kind: "field", fieldType: "NUMPAGES", fallback: "9", pmStart: 21, pmEnd: 22 },
    { kind: "field", fieldType: "OTHER", fallback: "", pmStart: 22, pmEnd: 23 },
    { kind: "text", text: "See ", fontFamily, pmStart: 23, pmEnd: 24 },
    { kind: "text", text: "Emma", italic: true, fontFamily, pmStart: 23, pmEnd: 24 },
    { kind: "text", text: "[equation]", fontFamily: "Cambria Math", pmStart: 24, pmEnd: 25 },
    { kind: "lineBreak", pmStart: 25, pmEnd: 26 },
    { kind: "image", alt: "Chart", width: 40, height: 30, pmStart: 26, pmEnd: 27 },
    { kind: "image", width: 300, height: 900, pmStart: 27, pmEnd: 28 },
  ]);
});
