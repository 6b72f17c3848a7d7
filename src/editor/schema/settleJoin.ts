import type { Transaction } from "prosemirror-state";
import { paragraphAttrs } from "./nodeAttrs";
import { setParagraphAttrs } from "./selectedParagraphs";

/**
 * Where a deletion made one paragraph of two, the toolkit leaves it the attributes of the first.
 * But it also has the bookmarks of the second and ends the section that the second ended.
 */
export function settleJoin(tr: Transaction): Transaction {
  const [deletion] = tr.mapping.maps;
  deletion?.forEach((_from, to, _newFrom, newTo) => {
    const second = tr.before.resolve(to).parent;
    const $joined = tr.doc.resolve(newTo);
    const joined = $joined.parent;
    const areParagraphs = [second, joined].every(({ type }) => type.name === "paragraph");
    if (!areParagraphs || joined.attrs === second.attrs) return;
    const { bookmarks, sectionBreakType, sectionProperties } = paragraphAttrs(second);
    const own = paragraphAttrs(joined).bookmarks;
    setParagraphAttrs(tr, $joined.before(), {
      ...(bookmarks && { bookmarks: [...(own ?? []), ...bookmarks] }),
      ...(sectionBreakType && { sectionBreakType, sectionProperties }),
    });
  });
  return tr;
}
