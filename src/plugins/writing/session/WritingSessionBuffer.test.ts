/*
 * Checks the session buffer with real ProseMirror transactions: what counts as typed or deleted,
 * when a retyped word becomes a correction, and whether figures stay with their paragraph. Every
 * edit goes through one helper that records it and then applies it, so buffer and document stay in
 * step.
 */
import { EditorState, type Transaction } from "prosemirror-state";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { stateOf } from "../../../editor/schema/testDocs";
import { buildParagraphMetrics } from "./buildParagraphMetrics";
import { WritingSessionBuffer } from "./WritingSessionBuffer";

let state: EditorState;
let session: WritingSessionBuffer;

beforeEach(() => {
  // Must come before the buffer is built, which reads the clock for its start time.
  vi.useFakeTimers();
  state = EditorState.create({ doc: stateOf("One", "Two", "Three").doc });
  session = new WritingSessionBuffer("book");
});
afterEach(() => vi.useRealTimers());

function edit(change: (tr: Transaction) => Transaction): void {
  const tr = change(state.tr);
  session.record(tr);
  state = state.apply(tr);
}

/**
 * One transaction for each letter, 100 ms apart, as a typist would make them.
 */
const type = (pos: number, text: string) => {
  for (const [index, letter] of [...text].entries()) {
    vi.advanceTimersByTime(100);
    edit((tr) => tr.insertText(letter, pos + index));
  }
};

// "One" spans 0 to 5, so 4 is the end of its text and 5 the gap before "Two". Joining there
// removes a closing and an opening token, hence 2 deleted.
test.each<[string, (tr: Transaction) => Transaction, object]>([
  ["a letter", (tr) => tr.insertText("s", 4), { typed: 1, deleted: 0 }],
  ["Enter", (tr) => tr.split(2), { typed: 1, deleted: 0 }],
  ["what is pasted", (tr) => tr.insertText("hundred", 4), { typed: 7, deleted: 0 }],
  ["joining paragraphs", (tr) => tr.join(5), { typed: 0, deleted: 2 }],
  ["typing over a selection", (tr) => tr.insertText("x", 1, 4), { typed: 0, deleted: 0 }],
])("%s counts", (_what, change, expected) => {
  edit(change);
  const { totalCharsTyped: typed, totalCharsDeleted: deleted } = session;
  expect({ typed, deleted }).toEqual(expected);
});

test.each([
  ["soon", 0, [{ original: "O", corrected: "once", position: 1 }]],
  ["too late", 10_000, []],
])("a word typed anew %s", (_when, pauseMs, expected) => {
  // Deletes backwards, letter by letter. Each deletion replaces the pending one, so just the last,
  // "O", is left as the original.
  for (const end of [4, 3, 2]) edit((tr) => tr.delete(end - 1, end));
  vi.advanceTimersByTime(pauseMs);
  type(1, "once ");
  expect(session.correctionEvents).toEqual(expected);
});

test("each paragraph keeps its figures while the text around it changes", () => {
  type(14, "!!");
  type(9, "s");
  edit((tr) => tr.insertText("Number ", 1));
  edit((tr) => tr.split(17));
  edit((tr) => tr.setNodeMarkup(12, null, { alignment: "center" }));
  // By now "Thr!!ee" spans 20 to 29, after "Number One", "Twos" and the empty paragraph that was
  // split off; 24 lies right behind "Thr".
  session.recordPause(state.doc, 24, 3000);
  const list = () =>
    buildParagraphMetrics(session.paragraphs.getAll()).map(({ from, to, ...metric }) => [
      state.doc.textBetween(from, to),
      metric.pauseCount,
      metric.confidenceScore,
    ]);
  // The order is that of the first touch, not of the document.
  expect(list()).toEqual([
    ["Thr!!ee", 1, 70],
    ["Twos", 0, 100],
    ["Number One", 0, 100],
  ]);
  edit((tr) => tr.delete(0, state.doc.child(0).nodeSize));
  expect(list().map(([text]) => text)).toEqual(["Thr!!ee", "Twos"]);
  // Removes the empty paragraph and both borders around it. "Thr!!ee" now begins inside "Twos", so
  // its entry is dropped and the earlier paragraph's entry grows over the joined text.
  edit((tr) => tr.delete(5, 9));
  expect(list().map(([text]) => text)).toEqual(["TwosThr!!ee"]);
});
