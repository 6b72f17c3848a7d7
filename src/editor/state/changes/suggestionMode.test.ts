/*
 * Runs commands on editor states without a view and compares the outcome, mostly as text in which
 * the changes are written out. `perform` hands the state from one command to the next. Some
 * commands call the tracked edits directly, others make plain transactions which the plug-in has
 * to turn into suggestions afterwards. Accepting and rejecting everything then shows whether the
 * changes hold enough to reach either the edited or the first document, at the end also for a long
 * run of random edits.
 */
import { deleteSelection, joinBackward } from "prosemirror-commands";
import { undo } from "prosemirror-history";
import { Fragment, type Node, Slice } from "prosemirror-model";
import { type EditorState, NodeSelection, type Selection, TextSelection } from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import type { EditorView } from "prosemirror-view";
import { expect, test } from "vitest";
import { amendCommand } from "../../schema/base/amendCommand";
import type { EditorCommand } from "../../schema/base/extension";
import { mendJoin } from "../../schema/base/mendJoin";
import { deleteColumn } from "../../schema/commands";
import { separateUndoStep } from "../../schema/input/undoSteps";
import { cutSelection, pasteWholeParagraphs } from "../../schema/input/wholeParagraphs";
import { insertTab } from "../../schema/paragraphs/listCommands";
import { splitBlockClearBorders } from "../../schema/paragraphs/splitBlockClearBorders";
import { schema, singletonManager } from "../../schema/schema";
import { drawnTable, drawTable, stateAt } from "../../schema/tables/testTables";
import { marked, p, row, run, stateOf } from "../../schema/testDocs";
import { acceptChange, rejectChange } from "./resolveChange";
import { toggleSuggestionMode } from "./suggestionMode";
import { createSuggestionModePlugin } from "./suggestionModePlugin";
import { showChanges, suggestingState } from "./testChanges";
import { applySuggestionInsert, handleSuggestionDelete } from "./trackedEdits";

/**
 * Does what the plug-in does on text input, but with a bare state and dispatch in place of a view.
 * The mode is given here, so the text is tracked whatever the plug-in's own state says.
 */
const type =
  (text: string): EditorCommand =>
  (state, dispatch = () => {}) => {
    const mode = { active: true, author: "Ann" };
    return applySuggestionInsert({ state, dispatch }, state.selection, text, mode);
  };
const press =
  (direction: "backward" | "forward"): EditorCommand =>
  (state, dispatch) =>
    handleSuggestionDelete(state, dispatch, direction);
const acceptAll: EditorCommand = (state, dispatch) =>
  acceptChange(0, state.doc.content.size)(state, dispatch);
const rejectAll: EditorCommand = (state, dispatch) =>
  rejectChange(0, state.doc.content.size)(state, dispatch);

/**
 * A command that does not apply leaves the state as it was and the rest still run. A refusal
 * therefore goes unnoticed here; tests that care about one call the command or `run` themselves.
 */
const perform = (state: EditorState, ...commands: EditorCommand[]) =>
  commands.reduce((before, command) => run(before, command) ?? before, state);

// The last two columns are the text after accepting and after rejecting. Text both inserted and
// deleted, as in `a{+B-a b}c`, gives `ac` either way: accepting carries out the deletion,
// rejecting takes back the insertion. In the last row only b and d are selected, so a and e keep
// their marks.
test.each([
  ["an insertion", "a{+B b}c", "abc", "ac"],
  ["a deletion", "a{-B b}c", "ac", "abc"],
  ["what one inserted and another deleted", "a{+B-a b}c", "ac", "ac"],
  ["a deleted tab", "a{-B \t}b", "ab", "atab()b"],
  ["a paragraph that was added", "a / {+B b¶} / c", "a / b / c", "a / c"],
  ["a paragraph that was cut", "a / {-B b¶} / c", "a / c", "a / b / c"],
  ["a cut over two paragraphs", "a{-B b¶} / {-B c}d", "ad", "ab / cd"],
  ["no more than the range", "{+B a[b}c / {-a d]e}", "{+B a}bc / {-a e}", "{+B a}c / d{-a e}"],
])("accepting and rejecting %s", (_what, before, accepted, rejected) => {
  const state = suggestingState(before);
  // Without a selection the range is the whole document; 99 lies beyond the end of each of these
  // short ones.
  const { from, to } = state.selection.empty ? { from: 0, to: 99 } : state.selection;
  const settled = [acceptChange, rejectChange].map((settle) =>
    showChanges(perform(state, settle(from, to))).replace(/[|[\]]/g, ""),
  );
  expect(settled).toEqual([accepted, rejected]);
});

test("who settles one change leaves open what another person did to the same words", () => {
  // `showChanges` writes ids below 1000 as the character with that code, so 66 reads as B and 97
  // as a.
  const [added, cut] = [
    { id: 66, author: "Ben" },
    { id: 97, author: "Ann" },
  ];
  const both = { insertion: { revisionId: 66, ...added }, deletion: { revisionId: 97, ...cut } };
  const markChange = { type: "deletion", info: cut, insertion: added } as const;
  const state = stateOf(p({ markChange }, marked("a", both)), "b");
  // Both the word and the end of its paragraph carry Ben's insertion and Ann's deletion. Accepting
  // only insertions must leave the deletion, and rejecting only deletions must leave the
  // insertion.
  const settled = [acceptChange(0, 99, "insertion"), rejectChange(0, 99, "deletion")];
  expect(settled.map((settle) => showChanges(perform(state, settle)))).toEqual([
    "|{-a a}{-a ¶} / b",
    "|{+B a}{+B ¶} / b",
  ]);
});

test("thousands of changes are settled at once, and undo brings the very paragraphs back", () => {
  const lines = Array.from({ length: 5000 }, () => "{-B old}{+B new} text / same");
  const before = suggestingState(`${lines.join(" / ")} / {-B a}b{+B c}|d`);
  const after = perform(before, acceptAll);
  const { doc, selection } = after;
  expect([doc.child(0).textContent, doc.child(1)]).toEqual(["new text", before.doc.child(1)]);
  expect(selection.$from.parent.textBetween(0, selection.$from.parentOffset)).toBe("bc");
  const undone = perform(after, undo);
  expect(undone.selection.eq(before.selection)).toBe(true);
  // Compared by identity: an equal copy of a paragraph would not do, the undone document must hold
  // the same node objects.
  expect(undone.doc.children.every((node, index) => node === before.doc.child(index))).toBe(true);
});

/**
 * The transaction does not carry `SUGGESTION_META`, so the plug-in takes it for an untracked edit
 * and appends the marks itself.
 */
const write =
  (edit: (state: EditorState) => EditorState["tr"]): EditorCommand =>
  (state, dispatch) => {
    const tr = edit(state);
    separateUndoStep(tr, state);
    dispatch?.(tr);
    return true;
  };
const insert = (text: string) => write(({ tr }) => tr.insertText(text));
/**
 * The slice is open by one level at both ends, so the first line joins the text before the caret
 * and the last one the text behind it: x and y pasted into `a|b` make `ax / yb`.
 */
const paste = (...lines: string[]) =>
  write(({ tr }) =>
    tr
      .deleteSelection()
      .replaceSelection(new Slice(Fragment.from(lines.map((line) => p({}, line))), 1, 1)),
  );
const pasteWhole =
  (...lines: string[]): EditorCommand =>
  (state, dispatch = () => {}) => {
    const slice = new Slice(Fragment.from(lines.map((line) => p({}, line))), 0, 0);
    return pasteWholeParagraphs({ state, dispatch } as EditorView, slice);
  };
/**
 * Replaces the caret's whole paragraph, its end included, not just its text.
 */
const fill = (line: string) =>
  write(({ tr, selection: { $from } }) =>
    tr.replaceWith($from.before(), $from.after(), p({}, line)),
  );
const cut = write(cutSelection);
const enter = splitBlockClearBorders;
const join = amendCommand(joinBackward, mendJoin);
/**
 * The text is read from the old document, before it is deleted. Position 1 is the start of the
 * first paragraph, which a deletion further on does not shift. Both steps share one transaction,
 * and each must become a change.
 */
const moveToStart = write(({ tr, doc, selection: { from, to } }) =>
  tr.deleteSelection().insertText(doc.textBetween(from, to), 1),
);

// The commands run from left to right on one state. With the mode switched off, a cut is final;
// after it is switched on again, undo must bring the word back unmarked instead of as a new
// insertion. Enter followed by a join must leave no change at all.
test.each([
  ["text pasted beside one's own", "{+a a|}b", [insert("new")], "{+a a}{+1 new}|b"],
  ["what undo brings back", "a [word] b", [deleteSelection, undo], "a [word] b"],
  [
    "what undo brings back of a time without suggestions",
    "a [word] b",
    [toggleSuggestionMode, cut, toggleSuggestionMode, undo],
    "a [word] b",
  ],
  ["a cut word that undo brings back", "a [word] b", [cut, undo], "a [word] b"],
  ["text that was moved", "a [word] b", [moveToStart], "{+1 word}a {-2 word}| b"],
  ["a word cut out", "a [word] b", [cut], "a {-1 word}| b"],
  ["a word of one's own cut out", "a [{+a wo}rd] b", [cut], "a {-1 rd}| b"],
  ["a paragraph cut out", "a / [word] / b", [cut], "a / {-1 word}{-1 ¶} / |b"],
  ["words from two paragraphs cut out", "a[b / c]d", [cut], "a{-1 b}{-1 ¶} / {-1 c}|d"],
  ["a paragraph and the next one's start cut out", "[a / b]c", [cut], "{-1 a}{-1 ¶} / {-1 b}|c"],
  ["a line broken over a word", "a [word] b", [enter], "a {-1 word}{+2 ¶} / | b"],
  ["a new paragraph behind another one", "a| / b", [enter], "a / |{+1 ¶} / b"],
  ["words in a new paragraph", "a| / b", [enter, type("x")], "a / {+1 x}|{+1 ¶} / b"],
  ["a new paragraph taken back", "a| / b", [enter, join], "a| / b"],
  ["a paragraph joined to a new one", "a|b / c", [enter, join], "a|b / c"],
  [
    "a paragraph pasted in the place of a new one",
    "a| / b",
    [enter, fill("x")],
    "a / {+1 x}{+1 ¶} / |b",
  ],
  ["a tab", "a|b", [insertTab, rejectAll], "a|b"],
  ["a tab deleted with words", "a[b{-B \t}c]d", [rejectAll, press("forward"), acceptAll], "a|d"],
  ["text pasted into deleted text", "{-B on|e}", [insert("x")], "{-B on}{+1 x}|{-B e}"],
  [
    "paragraphs pasted over parts of two",
    "a[b / c]d",
    [paste("x", "y")],
    "a{-1 b}{-1 ¶} / {-1 c}{+2 x}{+2 ¶} / {+2 y}|d",
  ],
  ["paragraphs pasted into a text", "a|b", [paste("x", "y")], "a{+1 x}{+1 ¶} / {+1 y}|b"],
  [
    "whole paragraphs pasted over another one",
    "a / [b] / c",
    [pasteWhole("x", "y")],
    "a / {-1 b}{-1 ¶} / {+2 x}{+2 ¶} / {+2 y}|{+2 ¶} / c",
  ],
  [
    "whole paragraphs pasted over the last one",
    "a / [b]",
    [pasteWhole("x", "y")],
    "a / {-1 b}{+2 x} / {+2 y}|{+2 ¶}",
  ],
  ["text pasted over a word", "a [word] b", [insert("new")], "a {-1 word}{+2 new}| b"],
  ["what comes when the mode is off", "a|", [toggleSuggestionMode, insert("b")], "ab|"],
])("%s", (_what, before, commands, after) => {
  expect(showChanges(perform(suggestingState(before), ...commands))).toBe(after);
});

// Names parted by a space run one after the other. In the last case the column is still there,
// only marked, when the row is added; once accepted, the new row too must have a single cell.
// Rejecting has to restore the first table every time.
test.each([
  ["addRowBelow", "a b / 1 2 / c d"],
  ["deleteRow", "c d"],
  ["deleteTable", undefined],
  ["deleteColumn addRowBelow", "b / 1 / d"],
])("%s is settled with the words in the rows", (names, accepted) => {
  const before = stateAt(drawnTable("a b / c d"), "a");
  const plugins = [createSuggestionModePlugin(true, "Ann")];
  const commands = names.split(" ").map((name) => singletonManager.getCommand(name)!());
  const edited = perform(before.reconfigure({ plugins }), ...commands);
  const settled = [acceptAll, rejectAll].map((settle) =>
    perform(edited, settle)
      .doc.children.filter(({ type }) => type.name === "table")
      .map(drawTable),
  );
  expect(settled).toEqual([accepted ? [accepted] : [], ["a b / c d"]]);
});

test("a table keeps one column, also when the others are only suggested to go", () => {
  const plugins = [createSuggestionModePlugin(true, "Ann")];
  const state = stateAt(drawnTable("a b / c d"), "a").reconfigure({ plugins });
  // Called without a dispatch, this only asks whether the command applies.
  expect(deleteColumn(perform(state, deleteColumn))).toBe(false);
});

const NOTE = marked("12", { footnoteRef: { id: "12" } });
const PICTURE = schema.node("image", { src: "a" });

// The picture takes position 1 and the note 2 to 4, so a caret at 3 stands between the digits, and
// both must go. The cells with a and b start at 7 and 12.
test.each<[string, (doc: Node) => Selection, string | null]>([
  ["leaves a picture to the other keys", (doc) => NodeSelection.create(doc, 1), null],
  [
    "takes the whole number of a note",
    (doc) => TextSelection.create(doc, 3),
    "image()|{-1 12} / table(tableRow(tableCell(a) / tableCell(b) / tableCell(c)))",
  ],
  [
    "takes every cell of a selection",
    (doc) => CellSelection.create(doc, 7, 12),
    "image()12 / table(tableRow(tableCell({-1 a}) / tableCell({-1 b}|) / tableCell(c)))",
  ],
])("Backspace %s", (_what, select, after) => {
  const plugins = [createSuggestionModePlugin(true, "Ann")];
  const state = stateOf(p({}, PICTURE, NOTE), row("a", "b", "c")).reconfigure({ plugins });
  const selected = state.apply(state.tr.setSelection(select(state.doc)));
  // `perform` would hide the refusal that is expected for the picture.
  const deleted = run(selected, press("backward"));
  expect(deleted && showChanges(deleted)).toBe(after);
});

test("random edits can be accepted as if written without suggestions, and rejected", () => {
  const random = makeRandom();
  const first = suggestingState("The first one / and a second / third");
  let state = first;
  for (let round = 0; round < 200; round++) {
    state = state.apply(state.tr.setSelection(selectRandomly(state, random)));
    // Three of five rounds delete, the others type.
    const text = ["", "", "", "x", "yz"][random(5)] ?? "";
    const edited = perform(state, text ? type(text) : press(random(2) ? "forward" : "backward"));
    // A key at a caret may only pass over what is deleted already.
    if (text || !state.selection.empty) {
      // Tracking an edit and accepting it must give the same text as settling everything first and
      // then editing plainly.
      expect(perform(edited, acceptAll).doc.toString()).toBe(
        writeWithoutSuggestions(state, text).toString(),
      );
    }
    // Each round builds on the last, so edits also meet changes made earlier, and the final
    // rejection has to undo all of them together.
    state = edited;
  }
  expect(perform(state, rejectAll).doc.toString()).toBe(first.doc.toString());
});

/** What takes the place of the selection in a text in which all is settled. */
function writeWithoutSuggestions(state: EditorState, text: string): Node {
  // Stands in when there is nothing to accept: its document is unchanged and its mapping moves
  // nothing.
  let { tr } = state;
  acceptAll(state, (accepted) => {
    tr = accepted;
  });
  const { from, to } = state.selection;
  // Accepting removes text, so the selection is carried over to where its ends lie in the settled
  // document.
  const [start, end] = [tr.doc.resolve(tr.mapping.map(from)), tr.doc.resolve(tr.mapping.map(to))];
  tr.setSelection(TextSelection.between(start, end));
  return (text ? tr.insertText(text) : tr.deleteSelection()).doc;
}

/** Numbers below the limit, the same ones at every run. */
function makeRandom(): (limit: number) => number {
  // The seed must not be 0, or it would stay 0. The first call makes it 48271, which gives 1 for a
  // limit of 5. The products stay far below the largest exact integer, so nothing is rounded.
  let seed = 1;
  return (limit) => {
    seed = (seed * 48271) % 2147483647;
    return seed % limit;
  };
}

function selectRandomly({ doc }: EditorState, random: (limit: number) => number): TextSelection {
  // A random position may fall between paragraphs, so the nearest place in the text is taken.
  const place = () => TextSelection.near(doc.resolve(random(doc.content.size))).from;
  const [from, to] = [place(), place()].sort((a, b) => a - b);
  // About half of the selections are carets.
  return TextSelection.create(doc, from!, random(2) ? from : to);
}
