/*
 * Runs extractSelectionState over a table of selections and compares the whole result. Each case
 * builds an editor state from a small document, where "|" stands for the cursor and "[" and "]"
 * for the ends of a range, and gives just the fields that differ from those of a plain cursor in
 * the first paragraph. The helpers below replace the drawn selection where text marks can't
 * express it: a node, a cell or the whole document.
 */
import { AllSelection, type EditorState, NodeSelection } from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import { expect, test } from "vitest";
import { schema } from "../schema/schema";
import { marked, p, row, stateOf } from "../schema/testDocs";
import { extractSelectionState, type SelectionState } from "./selectionState";

const BOLD = schema.mark("bold");
/**
 * The underline names no style; the case at the end of a link expects "single" to be filled in and
 * the hyperlink to leave no trace.
 */
const LINK = { hyperlink: { href: "http://a" }, underline: {} };
/**
 * The tint is there to be dropped: the expected colour keeps rgb and themeColor alone.
 */
const COLOR = { textColor: { rgb: "FF0000", themeColor: "accent1", themeTint: "99" } };
/**
 * Has no text, so its formatting can come from the paragraph's remembered default or from stored
 * marks, and two cases tell these apart.
 */
const LARGE = p({ defaultTextFormatting: { fontSize: 40 } }, "|");
/**
 * Style and alignment sit on the paragraph inside, so selecting the box as a node must report
 * neither.
 */
const BOX = schema.node("textBox", null, p({ styleId: "Quote", alignment: "center" }, "a|"));
/**
 * Called without marks it stores an empty list, which is how the editor state says that the next
 * text is plain.
 */
const withStored = (state: EditorState, ...marks: (typeof BOLD)[]) =>
  state.apply(state.tr.setStoredMarks(marks));
/**
 * Position 0 lies right before the first block, so the node selection takes that block whole.
 */
const selectBlock = (state: EditorState) =>
  state.apply(state.tr.setSelection(NodeSelection.create(state.doc, 0)));
const selectAll = (state: EditorState) =>
  state.apply(state.tr.setSelection(new AllSelection(state.doc)));
/**
 * Positions 0, 1 and 2 lie before the table, its row and its first cell; a cell selection needs
 * the last of these.
 */
const selectCell = (state: EditorState) =>
  state.apply(state.tr.setSelection(CellSelection.create(state.doc, 2)));

// In "two paragraphs" the range ends in the second cell of the row, yet the end index is 2: "a" is
// 0, "b[c" is 1 and the table counts as one place.
test.each<[string, EditorState, Partial<SelectionState>]>([
  ["an empty paragraph", stateOf(LARGE), { textFormatting: { fontSize: 40 } }],
  [
    "an empty paragraph with bold chosen",
    withStored(stateOf(LARGE), BOLD),
    { textFormatting: { bold: true } },
  ],
  [
    "bold text with plain text to come",
    withStored(stateOf(p({}, marked("a|b", { bold: {} })))),
    { textFormatting: { bold: true } },
  ],
  [
    "the end of a link",
    stateOf(p({}, marked("a|", LINK), "b")),
    { textFormatting: { underline: { style: "single" } } },
  ],
  [
    "a bold word behind plain text",
    stateOf(p({}, "a [", marked("b]", { bold: {} }), "c")),
    { hasSelection: true, textFormatting: { bold: true } },
  ],
  [
    "the side of a picture in bold text",
    stateOf(p({}, marked("a", { bold: {} }), schema.node("image", { src: "" }), "|")),
    { textFormatting: { bold: true } },
  ],
  [
    "a theme colour",
    stateOf(p({}, marked("a|b", COLOR))),
    { textFormatting: { color: { rgb: "FF0000", themeColor: "accent1" } } },
  ],
  [
    "two paragraphs",
    stateOf(
      "a",
      p({ styleId: "Quote", lineSpacing: 360, indentLeft: 0, alignment: "center" }, "b[c"),
      row("d", "e]"),
    ),
    {
      hasSelection: true,
      isMultiParagraph: true,
      startParagraphIndex: 1,
      endParagraphIndex: 2,
      styleId: "Quote",
      paragraphFormatting: { lineSpacing: 360, lineSpacingRule: null, alignment: "center" },
    },
  ],
  [
    "everything",
    selectAll(stateOf(p({ styleId: "Quote" }, marked("a", { bold: {} })), "b")),
    {
      hasSelection: true,
      isMultiParagraph: true,
      endParagraphIndex: 1,
      styleId: "Quote",
      textFormatting: { bold: true },
    },
  ],
  [
    "a cell",
    selectCell(stateOf(row(p({ styleId: "Quote" }, marked("|a", { bold: {} })), "b"))),
    { hasSelection: true, styleId: "Quote", textFormatting: { bold: true } },
  ],
  ["a whole text box", selectBlock(stateOf(BOX)), { hasSelection: true }],
])("%s", (_what, state, expected) => {
  // toEqual passes over fields that are undefined but not over null, which is why a case must
  // spell out lineSpacingRule: null.
  expect(extractSelectionState(state)).toEqual({
    hasSelection: false,
    isMultiParagraph: false,
    textFormatting: {},
    paragraphFormatting: {},
    styleId: null,
    startParagraphIndex: 0,
    endParagraphIndex: 0,
    ...expected,
  });
});
