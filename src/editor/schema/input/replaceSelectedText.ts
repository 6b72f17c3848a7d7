import type { Node, Slice } from "prosemirror-model";
import { Selection, TextSelection, type Transaction } from "prosemirror-state";
import { mendEnd } from "../base/mendJoin";
import { setParagraphAttrs } from "../base/selectedParagraphs";

/** Empties the document by `deleteAll`, and lets the paragraph that stays look like the first one. */
export function clearDocument(
  tr: Transaction,
  content: Slice | undefined,
  deleteAll: () => void,
): void {
  const first = Selection.atStart(tr.doc).$from.parent;
  deleteAll();
  if (content?.size || first.type.name !== "paragraph") return;
  setParagraphAttrs(tr, 0, {
    ...first.attrs,
    paraId: null,
    bookmarks: null,
    markChange: null,
    sectionBreakType: null,
    sectionProperties: null,
    // Else what the page does not show would stay, such as a chart.
    _origins: null,
  });
}

/** Keeps what the toolkit would lose where the selection goes from one paragraph to another. */
export function replaceText(
  tr: Transaction,
  selection: TextSelection,
  put: (selection: TextSelection) => void,
): void {
  const { $from, $to } = selection;
  if ($from.sameParent($to)) {
    put(selection); // every typed letter
    return;
  }
  const stepCount = tr.steps.length;
  put(deleteAcrossBorders(tr, selection));
  const end = tr.mapping.slice(stepCount).map($to.pos);
  const $end = tr.doc.resolve(end);
  const isFirstGone = $from.parentOffset === 0 && $end.parent.content.size === 0;
  // Else a chapter that is deleted would leave its title's page break behind.
  if (isFirstGone && $to.parent.type === $end.parent.type) {
    setParagraphAttrs(tr, $end.before(), $to.parent.attrs);
  } else {
    mendEnd(tr, $to.parent, end);
  }
}

/**
 * Where selected text begins or ends in a table, the toolkit would join what is left on both sides of
 * the border: words from below the table would move into a cell, and rows would lose cells. So the
 * text is taken out piece by piece, and every cell stays where it is. Gives back what is still to be
 * replaced: the caret, or the selection if it crosses no border.
 */
function deleteAcrossBorders(tr: Transaction, selection: TextSelection): TextSelection {
  const pieces = selectedPieces(selection);
  if (pieces.length === 1) return selection;
  const stepCount = tr.steps.length;
  for (const { from, to } of pieces) {
    const mapping = tr.mapping.slice(stepCount);
    if (from < to) tr.delete(mapping.map(from), mapping.map(to));
  }
  const caret = TextSelection.create(tr.doc, selection.from);
  tr.setSelection(caret);
  return caret;
}

/** The selected text without the borders of cells and tables between it. */
export function selectedPieces(selection: TextSelection): { from: number; to: number }[] {
  const borders = findBorders(selection);
  const { from, to, $from } = selection;
  if (borders.length === 0) return [{ from, to }];
  const edges = [from, ...borders, to];
  return edges.flatMap((start, index) => {
    if (index % 2 > 0) return [];
    const end = edges[index + 1] ?? to;
    // From the text on, so that its paragraph stays.
    const first = Selection.findFrom($from.doc.resolve(start), 1, true)?.from ?? end;
    return { from: Math.min(first, end), to: end };
  });
}

/** The places where the selected text ends at a table or a cell, and where it begins again, in turn. */
function findBorders({ $from, from, to }: TextSelection): number[] {
  const borders: number[] = [];
  /** What holds the selected text before the next block. */
  let textParent: Node | null = null;
  $from.doc.nodesBetween(from, to, (node, pos, parent) => {
    if (node.isTextblock) textParent = parent;
    const end = pos + node.nodeSize;
    const { tableRole } = node.type.spec;
    if (tableRole === "table") {
      // All of it is selected, and goes with the text.
      if (parent === textParent && pos + 1 + Selection.atEnd(node).to <= to) return false;
      borders.push(pos, end);
    } else if (/cell$/.test(tableRole)) {
      borders.push(pos + 1, end - 1);
    }
    return !node.isTextblock;
  });
  return borders.filter((pos) => from < pos && pos < to).sort((a, b) => a - b);
}
