/*
 * Checks what the tracker reads from a selection, and when its observer is called. The table of
 * cases builds a state from blocks in which "|" stands for the caret and "[" and "]" for the ends
 * of a selection. The last test applies transactions to a state without a view, so the calls it
 * counts come from the plugin's `apply` alone.
 */
import type { Transaction } from "prosemirror-state";
import { expect, test, vi } from "vitest";
import { schema } from "../schema";
import { marked, p, row, stateOf } from "../testDocs";
import {
  createSelectionTrackerPlugin,
  extractSelectionContext,
  selectionTrackerKey,
} from "./selectionTracker";

/**
 * The context of a plain caret in the first block; a case names just the fields that differ from
 * it.
 */
const nothing = {
  hasSelection: false,
  isMultiParagraph: false,
  textFormatting: {},
  paragraphFormatting: {},
  startParagraphIndex: 0,
  endParagraphIndex: 0,
  inList: false,
  activeCommentIds: [],
  inInsertion: false,
  inDeletion: false,
};
const look = {
  strike: { double: true },
  underline: { color: { rgb: "FF0000" } },
  comment: { commentId: 4 },
  deletion: {},
};

// The spaceAfter of 9 is missing from the first result, as it is not among the shown attributes.
// In the second case the marks count for nothing, since text is selected.
test.each([
  [
    "a cursor in marked text",
    [p({ lineSpacing: 300, spaceAfter: 9 }, marked("on|e", look))],
    {
      textFormatting: {
        doubleStrike: true,
        underline: { style: "single", color: { rgb: "FF0000" } },
      },
      paragraphFormatting: { lineSpacing: 300, lineSpacingRule: null },
      activeCommentIds: [4],
      inDeletion: true,
    },
  ],
  [
    "marked text that is selected",
    [p({}, marked("on[e", look)), "t]wo"],
    { hasSelection: true, isMultiParagraph: true, endParagraphIndex: 1 },
  ],
  [
    "a list item in a cell",
    ["one", row("two", p({ numPr: { numId: 5, ilvl: 2 } }, "|"))],
    {
      startParagraphIndex: 1,
      endParagraphIndex: 1,
      inList: true,
      listType: "numbered",
      listLevel: 2,
      paragraphFormatting: { numPr: { numId: 5, ilvl: 2 } },
    },
  ],
])("knows of %s", (_what, blocks, expected) => {
  expect(extractSelectionContext(stateOf(...blocks))).toEqual({ ...nothing, ...expected });
});

test("a new context is told of once the change is through", () => {
  vi.useFakeTimers();
  const observer = vi.fn();
  const state = stateOf("one|").reconfigure({ plugins: [createSelectionTrackerPlugin(observer)] });
  const told = (tr: Transaction) => {
    const context = selectionTrackerKey.getState(state.apply(tr));
    // The observer is called from a timer, so without this the count would stay at 0.
    vi.runAllTimers();
    return [context === selectionTrackerKey.getState(state), observer.mock.calls.length];
  };
  expect(told(state.tr.setMeta("saved", true))).toEqual([true, 0]);
  // The context is a new object with equal content, so the observer stays silent.
  expect(told(state.tr.insertText("two"))).toEqual([false, 0]);
  // The typed "!" takes the stored bold, so the text formatting at the caret differs and the
  // observer is called.
  expect(told(state.tr.addStoredMark(schema.mark("bold")).insertText("!"))).toEqual([false, 1]);
});
