import type { Node } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { paragraphAttrs } from "./nodeAttrs";
import { setParagraphAttrs } from "./selectedParagraphs";

/** For a transaction that made one paragraph of two. */
export function mendJoin(tr: Transaction): Transaction {
  for (const [step, before] of [...tr.docs].entries()) {
    const later = tr.mapping.slice(step + 1);
    tr.mapping.maps[step]?.forEach((_from, to, newFrom, newTo) => {
      if (newFrom === newTo) mendEnd(tr, before.resolve(to).parent, later.map(newTo));
    });
  }
  return tr;
}

/**
 * Where the rest of a second paragraph has come to the end of another one, at `pos`, the toolkit leaves
 * that the attributes it had. But it also has what the second was made of and its bookmarks, and ends the
 * section that the second ended.
 */
export function mendEnd(tr: Transaction, second: Node, pos: number): void {
  const $joined = tr.doc.resolve(pos);
  const joined = $joined.parent;
  const areParagraphs = [second, joined].every(({ type }) => type.name === "paragraph");
  if (!areParagraphs || joined.attrs === second.attrs) return;
  const { bookmarks, markChange, sectionBreakType, sectionProperties, _origins } =
    paragraphAttrs(second);
  const own = paragraphAttrs(joined);
  // Of an old end and one that was added, the old one stays.
  const isAdded = markChange?.type === "insertion" && !own.markChange;
  setParagraphAttrs(tr, $joined.before(), {
    ...(_origins && { _origins: [...(own._origins ?? []), ..._origins] }),
    ...(bookmarks && { bookmarks: [...(own.bookmarks ?? []), ...bookmarks] }),
    markChange: isAdded ? null : markChange,
    ...(sectionBreakType && { sectionBreakType, sectionProperties }),
  });
}
