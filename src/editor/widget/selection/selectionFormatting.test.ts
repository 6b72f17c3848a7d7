/*
 * Checks how marks and paragraph attributes become what the toolbar shows, with plain data and no
 * editor.
 */
import { expect, test } from "vitest";
import { schema } from "../../schema/schema";
import type { SelectionState } from "../../state/selectionState";
import { toSelectionFormatting } from "./selectionFormatting";

/**
 * A cursor in a paragraph without any formatting; the tests replace only what they are about.
 */
const plain: SelectionState = {
  hasSelection: false,
  isMultiParagraph: false,
  startParagraphIndex: 0,
  endParagraphIndex: 0,
  textFormatting: {},
  paragraphFormatting: {},
  styleId: null,
};

test("a colour that only the theme knows is none, and a font is one that has a name", () => {
  const marks = [
    schema.mark("textColor", { themeColor: "accent1" }),
    schema.mark("fontFamily", { hAnsi: "Tinos" }),
    schema.mark("underline"),
    schema.mark("superscript"),
  ];
  // The font has no `ascii` name, so `hAnsi` steps in. A mark that is missing gives false.
  expect(toSelectionFormatting(plain, marks, null)).toMatchObject({
    color: undefined,
    fontFamily: "Tinos",
    underline: true,
    superscript: true,
    subscript: false,
  });
});

// With null only the number decides: 1 is the editor's bullet list. True or false from the
// document goes before it, so the same number 1 can be "numbered". Without `ilvl` the level is 0.
test.each([
  ["the editor's own bullets", { numId: 1 }, null, "bullet 0"],
  ["the editor's own numbers", { numId: 2, ilvl: 3 }, null, "numbered 3"],
  ["numbers that a book has under the same id", { numId: 1 }, false, "numbered 0"],
  ["bullets of a book", { numId: 7 }, true, "bullet 0"],
  ["a paragraph taken out of the list of its style", { numId: 0 }, null, undefined],
])("%s", (_what, numPr, listIsBullet, list) => {
  const state = { ...plain, paragraphFormatting: { numPr } };
  const { listState } = toSelectionFormatting(state, [], listIsBullet);
  expect(listState && `${listState.type} ${listState.level}`).toBe(list);
});
