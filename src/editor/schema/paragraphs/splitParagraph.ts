import type { ResolvedPos } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { setParagraphAttrs } from "../base/selectedParagraphs";
import { renewedMarker } from "./listItems";

/** A further paragraph with the look of another one does without its place in the text and in the file. */
export const HAD_ONCE = {
  paraId: null,
  textId: null,
  bookmarks: null,
  markChange: null,
  sectionBreakType: null,
  sectionProperties: null,
  _originalFormatting: null,
  _origins: null,
} as const satisfies Partial<ParagraphAttrs>;

/** The depth of the paragraph around the position, also from within a content control, or 0. */
export function paragraphDepth($pos: ResolvedPos): number {
  let depth = $pos.depth;
  while (depth > 0 && $pos.node(depth).type.name !== "paragraph") depth--;
  return depth;
}

/** Splits the paragraph around `pos` and returns the place between its halves. */
export function splitParagraph(tr: Transaction, pos: number): number {
  const $pos = tr.doc.resolve(pos);
  const levels = $pos.depth - paragraphDepth($pos) + 1;
  tr.split(pos, levels);
  mendHalves(tr, pos + levels);
  return pos + levels;
}

/**
 * Gives to one half what a split paragraph has only once. Its id and bookmarks stay with the first;
 * the second has its end and with it that of the section, and as a list item has a marker of its own.
 */
export function mendHalves(
  tr: Transaction,
  between: number,
  changesOfSecond: Partial<ParagraphAttrs> = {},
): void {
  const { nodeBefore, nodeAfter } = tr.doc.resolve(between);
  if (!nodeBefore || !nodeAfter) return;
  const { markChange, sectionBreakType, sectionProperties } = paragraphAttrs(nodeBefore);
  setParagraphAttrs(tr, between, {
    ...renewedMarker(paragraphAttrs(nodeAfter)),
    paraId: null,
    bookmarks: null,
    markChange,
    sectionBreakType,
    sectionProperties,
    ...changesOfSecond,
  });
  setParagraphAttrs(tr, between - nodeBefore.nodeSize, {
    markChange: null,
    sectionBreakType: null,
    sectionProperties: null,
  });
}

/** The place between two blocks at `pos`, for which the paragraph there is split if need be. */
export function placeBetweenBlocks(tr: Transaction, pos: number): number {
  const $pos = tr.doc.resolve(pos);
  const depth = paragraphDepth($pos);
  if (depth === 0) return pos;
  if (pos === $pos.end(depth)) return $pos.after(depth);
  if (pos === $pos.start(depth)) return $pos.before(depth);
  return splitParagraph(tr, pos);
}
