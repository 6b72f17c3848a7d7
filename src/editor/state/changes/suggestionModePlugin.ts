import { isHistoryTransaction } from "prosemirror-history";
import type { Slice } from "prosemirror-model";
import { NodeSelection, Plugin, TextSelection, type Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { IS_MAC } from "../../../ui/shortcuts";
import { isArrival } from "../../schema/base/arrivingText";
import { isPreview } from "../../schema/input/ComposingView";
import { withoutRepeatedBookmarks } from "../../schema/input/pastedBookmarks";
import { withoutRepeatedComments } from "../../schema/input/pastedComments";
import { withOwnNotes } from "../../schema/input/pastedNotes";
import { isOnlyJoining, suggestEdits } from "./suggestEdits";
import {
  isSuggestionModeActive,
  SUGGESTION_META,
  type SuggestionModeState,
  suggestionModeKey,
} from "./suggestionMode";
import { newRevisions } from "./suggestReplacement";
import { caretNear } from "./textRanges";
import { applySuggestionInsert, handleSuggestionDelete } from "./trackedEdits";

/** Stands before the plug-ins with key maps, which would delete text for good. */
export function createSuggestionModePlugin(initialActive = false, author = "User"): Plugin {
  return new Plugin<SuggestionModeState>({
    key: suggestionModeKey,
    state: {
      init: () => ({ active: initialActive, author }),
      apply: (tr, mode) => {
        const changes: Partial<SuggestionModeState> | undefined = tr.getMeta(suggestionModeKey);
        return changes ? { ...mode, ...changes } : mode;
      },
    },
    props: {
      handleDOMEvents: {
        paste: (view) => isSuggestionModeActive(view.state) && leaveDeletedRow(view),
      },
      transformPasted: (slice, view) =>
        isSuggestionModeActive(view.state) ? fitBesideSelection(slice, view) : slice,
      handleKeyDown({ state, dispatch }, { key, altKey, ctrlKey }) {
        const unit = (IS_MAC ? altKey : ctrlKey) ? "word" : "character";
        if (key === "Backspace") return handleSuggestionDelete(state, dispatch, "backward", unit);
        if (key === "Delete") return handleSuggestionDelete(state, dispatch, "forward", unit);
        return false;
      },
      handleTextInput(view, from, to, text) {
        const mode = suggestionModeKey.getState(view.state);
        return mode?.active ? applySuggestionInsert(view, { from, to }, text, mode) : false;
      },
    },
    appendTransaction(transactions, { selection }, state) {
      const mode = suggestionModeKey.getState(state);
      const edits = transactions.slice(transactions.findIndex(isUntrackedEdit));
      const { insertion, deletion } = state.schema.marks;
      if (!mode?.active || !edits.some(isUntrackedEdit) || !insertion || !deletion) return null;
      // A key at the edge of a paragraph joins it to the next one for good, and a single page break goes for good.
      const isInText = !selection.empty && !(selection instanceof NodeSelection);
      if (!isInText && isOnlyJoining(edits)) return null;
      const tr = state.tr.setMeta(SUGGESTION_META, true);
      suggestEdits(tr, edits, newRevisions(mode.author));
      if (!tr.docChanged) return null;
      // Undone with the edit.
      return tr.setStoredMarks(state.storedMarks).setTime(edits[0]!.time);
    },
  });
}

/** What undo and redo bring back is as it was, tracked or not. */
const isUntrackedEdit = (tr: Transaction) =>
  tr.docChanged &&
  !tr.getMeta(SUGGESTION_META) &&
  !isHistoryTransaction(tr) &&
  !isArrival(tr) &&
  !isPreview(tr);

/** What is pasted there would go with it. */
function leaveDeletedRow({ state, dispatch }: EditorView): false {
  const { selection, tr } = state;
  const place = caretNear(state.doc, selection.head);
  if (selection.empty && !place.eq(selection)) dispatch(tr.setSelection(place));
  return false;
}

/** What is selected stays, with its notes, comments and bookmarks, and in the file each of them has one place. */
function fitBesideSelection(slice: Slice, view: EditorView): Slice {
  const { tr, selection } = view.state;
  const state = view.state.apply(tr.setSelection(TextSelection.near(selection.$to)));
  const like: EditorView = Object.create(view, { state: { value: state } });
  return [withoutRepeatedBookmarks, withoutRepeatedComments, withOwnNotes].reduce(
    (pasted, transform) => transform(pasted, like),
    slice,
  );
}
