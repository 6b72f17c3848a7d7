import { isHistoryTransaction } from "prosemirror-history";
import type { EditorState, Transaction } from "prosemirror-state";
import { Mapping } from "prosemirror-transform";
import { isArrival } from "../../schema/base/arrivingText";
import { once } from "../convert/once";
import { makeMarkAttrs } from "./revisions";
import { SUGGESTION_META, type SuggestionModeState } from "./suggestionMode";
import { changeRange, textStretches } from "./textRanges";

/**
 * Marks text as inserted that was not typed but pasted, dropped or put in by a command. `state` is
 * the one after the transactions.
 */
export function trackNewText(
  transactions: readonly Transaction[],
  state: EditorState,
  { author }: SuggestionModeState,
): Transaction | null {
  const { insertion, deletion } = state.schema.marks;
  const first = transactions.findIndex(isUntrackedEdit);
  const edit = transactions[first];
  if (!insertion || !deletion || !edit) return null;
  const mark = insertion.create(makeMarkAttrs(author));
  const removed = once(() => removedTexts(edit));
  const maps = transactions.slice(first).flatMap(({ mapping }) => mapping.maps);
  const tr = state.tr.setMeta(SUGGESTION_META, true);
  for (const index of edit.steps.keys()) {
    maps[index]?.forEach((_oldStart, _oldEnd, newStart, newEnd) => {
      if (newStart === newEnd) return;
      const later = new Mapping(maps.slice(index + 1));
      changeRange(tr, later.map(newStart), later.map(newEnd, -1), (part, start, end) => {
        for (const { node, from, to } of textStretches(part.doc, start, end)) {
          const isTracked = insertion.isInSet(node.marks) || deletion.isInSet(node.marks);
          // Text that has only moved is not new: whoever rejects the change would lose it.
          const isMoved = removed().has(part.doc.textBetween(from, to));
          if (!isTracked && !isMoved) part.addMark(from, to, mark);
        }
      });
    });
  }
  return tr.docChanged ? tr : null;
}

/** What undo and redo bring back is as it was, tracked or not. */
const isUntrackedEdit = (tr: Transaction) =>
  tr.docChanged && !tr.getMeta(SUGGESTION_META) && !isHistoryTransaction(tr) && !isArrival(tr);

function removedTexts({ docs, mapping }: Transaction): ReadonlySet<string> {
  const texts = new Set<string>();
  for (const [index, doc] of docs.entries()) {
    mapping.maps[index]?.forEach((start, end) => {
      for (const { from, to } of textStretches(doc, start, end)) {
        texts.add(doc.textBetween(from, to));
      }
    });
  }
  return texts;
}
