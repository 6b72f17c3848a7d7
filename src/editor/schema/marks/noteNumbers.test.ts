/*
 * Checks that a selection set inside a note's number ends up beside it, on the side that its
 * movement calls for.
 */
import { TextSelection } from "prosemirror-state";
import { expect, test } from "vitest";
import { marked, p, run, show, stateOf } from "../testDocs";

const note = (text: string) => marked(text, { footnoteRef: { id: "12" } });

// In "a12b" position 3 lies between the digits, 2 before them and 4 behind them. The marks in each
// block give the selection before the move.
test.each([
  ["from the left", p({}, "a|", note("12"), "b"), 3, 3, "a12|b"],
  ["from the right", p({}, "a", note("12"), "|b"), 3, 3, "a|12b"],
  ["to select from there", p({}, "a", note("12"), "b|"), 3, 5, "a[12b]"],
  ["to select less", p({}, "[a", note("12]"), "b"), 1, 3, "[a]12b"],
])("a cursor that comes into a note's number %s goes beside it", (_how, block, from, to, after) => {
  const moved = run(stateOf(block), ({ doc, tr }, dispatch) => {
    dispatch?.(tr.setSelection(TextSelection.create(doc, from, to)));
    return true;
  });
  expect(show(moved).replaceAll(/<.*?>/g, "")).toBe(after);
});
