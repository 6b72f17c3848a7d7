import type { Node, ResolvedPos } from "prosemirror-model";
import { Plugin, TextSelection } from "prosemirror-state";
import type { EditorCommand } from "../base/extension";

// A note's number is one thing, even with several digits: edits begin and end beside it. A text or a
// paragraph's end between the digits would make two references of one.

type Direction = "backward" | "forward";

/** The place itself or, within a note's number, the one beside the number. */
export function besideNote({ pos, textOffset, nodeAfter }: ResolvedPos, direction: Direction) {
  if (textOffset === 0 || !isNoteNumber(nodeAfter)) return pos;
  return direction === "backward" ? pos - textOffset : pos + nodeAfter.nodeSize;
}

export const isNoteNumber = (node: Node | null): node is Node =>
  node !== null && noteMarkOf(node) !== undefined;

/** What refers to a note, on its number. */
export const noteMarkOf = ({ marks }: Node) =>
  marks.find(({ type }) => type.name === "footnoteRef");

/** Keeps the selection from beginning or ending within a number. */
export const noteNumberPlugin = new Plugin({
  // Runs on every key press: looks at the two ends of the selection only.
  appendTransaction(_transactions, before, state) {
    const { selection } = state;
    if (!(selection instanceof TextSelection)) return null;
    const { $anchor, $head, empty } = selection;
    const isBack = $head.pos < before.selection.head;
    const head = besideNote($head, isBack ? "backward" : "forward");
    const anchor = empty ? head : besideNote($anchor, $anchor.pos < head ? "backward" : "forward");
    if (head === $head.pos && anchor === $anchor.pos) return null;
    return state.tr.setSelection(TextSelection.create(state.doc, anchor, head));
  },
});

/** Deletes the whole number beside the cursor. */
export const deleteNoteNumber =
  (direction: Direction): EditorCommand =>
  ({ selection, tr }, dispatch) => {
    const { $from, empty, from } = selection;
    const number = direction === "backward" ? $from.nodeBefore : $from.nodeAfter;
    if (!empty || !isNoteNumber(number)) return false;
    const start = direction === "backward" ? from - number.nodeSize : from;
    dispatch?.(tr.delete(start, start + number.nodeSize).scrollIntoView());
    return true;
  };
