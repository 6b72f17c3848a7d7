/*
 * Checks how the attributes of a paragraph node become those of a flow paragraph. Each case builds
 * a real node through the schema, so that attributes left out take the schema's defaults, and
 * reads it back with `paragraphAttrs` before the conversion. The table runs without options; the
 * last test adds a style sheet.
 */
import { expect, test } from "vitest";
import { paragraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { schema } from "../../editor/schema/schema";
import { convertParagraphAttrs } from "./flowParagraph";

/**
 * No list definitions are passed in, so the indents expected for this level, 144 and 24 pixels,
 * come from `shownIndents` without them.
 */
const numPr = { numId: 2, ilvl: 2 };

test.each([
  [{}, {}],
  [{ alignment: "distribute" }, { alignment: "justify" }],
  [{ alignment: "end" }, { alignment: "right" }],
  [{ spaceBefore: 0, spaceAfter: 240 }, { spacing: { before: 0, after: 16 } }],
  [
    { spaceAfter: 100, _originalFormatting: { afterAutospacing: true } },
    { spacing: { after: 280 / 15 } },
  ],
  [{ lineSpacing: 360 }, { spacing: { line: 1.5, lineUnit: "multiplier", lineRule: "auto" } }],
  [
    { lineSpacing: 360, lineSpacingRule: "atLeast" },
    { spacing: { line: 24, lineUnit: "px", lineRule: "atLeast" } },
  ],
  [{ indentFirstLine: -360 }, { indent: { firstLine: -24 } }],
  [{ indentFirstLine: -360, hangingIndent: true }, { indent: { hanging: 24 } }],
  [{ numPr }, { indent: { left: 144, hanging: 24 } }],
  [{ numPr, indentLeft: 0 }, { indent: { left: 0 } }],
  [{ numPr: { numId: 0 } }, {}],
  [
    { keepLines: true, _originalFormatting: { widowControl: false } },
    { keepLines: true, widowControl: false },
  ],
  [
    {
      tabs: [
        { position: 720, alignment: "right", leader: "dot" },
        { position: 9, alignment: "num" },
      ],
    },
    {
      tabs: [
        { val: "end", pos: 720, leader: "dot" },
        { val: "start", pos: 9 },
      ],
    },
  ],
  [
    {
      borders: {
        top: { style: "double", size: 16 },
        left: { style: "nil" },
        bar: { style: "single" },
      },
    },
    { borders: { top: { style: "double", width: 3, color: "#000000" } } },
  ],
  [{ borders: { top: { style: "none" } } }, {}],
  [{ shading: { fill: { rgb: "FFEEDD" } } }, { shading: "#FFEEDD" }],
  [
    { defaultTextFormatting: { fontSize: 21, bold: true, italic: false } },
    { defaultFontSize: 10.5, defaultBold: true },
  ],
])("%o becomes %o", (attrs, expected) => {
  // The cases with a list also yield `listItem`, which is taken off before the comparison.
  const { listItem: _, ...converted } = convertParagraphAttrs(
    paragraphAttrs(schema.node("paragraph", attrs)),
  );
  expect(converted).toEqual(expected);
});

// The style's automatic spacing beats the stored 100 twips and gives 280 twips, or 18.67 pixels.
// The paragraph's own `widowControl` beats the style's, and as only false is passed on, none
// appears.
test("a style says what the attributes leave out", () => {
  const pPr = { afterAutospacing: true, widowControl: false };
  const styles = { styles: [{ type: "paragraph", styleId: "Web", pPr } as const] };
  const attrs = { styleId: "Web", spaceAfter: 100, _originalFormatting: { widowControl: true } };
  const node = schema.node("paragraph", attrs);
  expect(convertParagraphAttrs(paragraphAttrs(node), { styles })).toEqual({
    styleId: "Web",
    spacing: { after: 280 / 15 },
  });
});
