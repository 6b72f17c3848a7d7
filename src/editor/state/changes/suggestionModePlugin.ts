import { Plugin } from "prosemirror-state";
import { type SuggestionModeState, suggestionModeKey } from "./suggestionMode";
import { applySuggestionInsert, handleSuggestionDelete } from "./trackedEdits";
import { trackOtherEdits } from "./trackOtherEdits";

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
      handleKeyDown({ state, dispatch }, { key }) {
        if (key === "Backspace") return handleSuggestionDelete(state, dispatch, "backward");
        if (key === "Delete") return handleSuggestionDelete(state, dispatch, "forward");
        return false;
      },
      handleTextInput(view, from, to, text) {
        const mode = suggestionModeKey.getState(view.state);
        return mode?.active ? applySuggestionInsert(view, { from, to }, text, mode) : false;
      },
      handleDOMEvents: {
        beforeinput(view, event) {
          const mode = suggestionModeKey.getState(view.state);
          if (!mode?.active || event.inputType !== "insertText" || !event.data) return false;
          event.preventDefault();
          return applySuggestionInsert(view, view.state.selection, event.data, mode);
        },
      },
    },
    appendTransaction(transactions, _before, state) {
      const mode = suggestionModeKey.getState(state);
      return mode?.active ? trackOtherEdits(transactions, state, mode) : null;
    },
  });
}
