import type { Node } from "prosemirror-model";
import { findCellPosFromPmPos } from "../geometry/findCellPosFromPmPos";
import type { PagedView } from "../pipeline/PagedView";

const WORD = /[\p{L}\p{M}\p{N}_]+(?:['’][\p{L}\p{M}\p{N}_]+)*/gu;

/** A double click: the word at `pos`, and in a table the whole cell. */
export function selectWord({ editing, state }: PagedView, pos: number): void {
  if (!state || !editing) return;
  const cell = findCellPosFromPmPos(state, pos);
  if (cell !== null) {
    editing.setCellSelection(cell, cell);
    return;
  }
  const $pos = state.doc.resolve(pos);
  if (!$pos.parent.inlineContent) return;
  for (const { 0: word, index } of getText($pos.parent).matchAll(WORD)) {
    const from = $pos.start() + index;
    const to = from + word.length;
    if (from <= pos && pos <= to) {
      editing.setSelection(from, to);
      return;
    }
  }
}

/** With one character for each position: pictures and the like end a word. */
function getText(textblock: Node): string {
  const parts: string[] = [];
  textblock.forEach((child) => parts.push(child.text ?? "\ufffc".repeat(child.nodeSize)));
  return parts.join("");
}

/** A triple click: the whole paragraph. */
export function selectParagraph({ editing, state }: PagedView, pos: number): void {
  if (!state) return;
  const $pos = state.doc.resolve(pos);
  for (let depth = $pos.depth; depth > 0; depth--) {
    if ($pos.node(depth).isTextblock) {
      editing?.setSelection($pos.start(depth), $pos.end(depth));
      return;
    }
  }
  // Between paragraphs, the next one is meant.
  if ($pos.nodeAfter?.isTextblock) editing?.setSelection(pos + 1);
}
