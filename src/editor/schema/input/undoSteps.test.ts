/*
 * Plays strings of keys into an editor state without a view, then undoes until nothing is left and
 * compares what each undo shows. Each transaction passes through separateUndoStep before the state
 * takes it, since that reads the selection from before the change.
 */
import { splitBlock } from "prosemirror-commands";
import { undo } from "prosemirror-history";
import type { EditorState, Transaction } from "prosemirror-state";
import { expect, test } from "vitest";
import { changeCursorParagraph } from "../base/selectedParagraphs";
import { toggleMark } from "../marks/markCommands";
import { schema } from "../schema";
import { show, stateOf } from "../testDocs";
import { separateUndoStep } from "./undoSteps";

/** Keys that are no letters: Enter, Backspace, and the buttons for a centred paragraph and bold text. */
const KEYS = new Map<string, (state: EditorState, take: (tr: Transaction) => void) => void>([
  ["⏎", splitBlock],
  ["⌫", ({ tr, selection }, take) => take(tr.delete(selection.from - 1, selection.from))],
  ["≡", (state, take) => take(changeCursorParagraph(state, { alignment: "center" }))],
  ["ᴮ", toggleMark(schema.marks.bold)],
]);

// In the first row, "N" and "Y" each follow a sentence end and a space, so each begins a step.
// Deleting one letter counts as writing, so "Onn⌫⌫f" goes in a single undo.
test.each([
  ["Oh. No “so.” Yes", ["Oh. No “so.” |", "Oh. |", "|"]],
  ["On⏎it", ["On / |", "On|", "|"]],
  ["Onn⌫⌫f", ["|"]],
  ["On≡it", ["On|{alignment:center}", "On|", "|"]],
  ["Onᴮit", ["On|", "|"]],
])("%s, typed without a pause, is undone in steps", (keys, steps) => {
  let state = stateOf("|");
  const take = (tr: Transaction) => {
    separateUndoStep(tr, state);
    state = state.apply(tr);
  };
  for (const key of keys) {
    const press = KEYS.get(key);
    if (press) press(state, take);
    else take(state.tr.insertText(key));
  }
  const shown: string[] = [];
  // The undo itself runs through take, so show already sees the state it leads to.
  while (undo(state, take)) shown.push(show(state));
  expect(shown).toEqual(steps);
});
