import { type EditorState, PluginKey } from "prosemirror-state";
import type { EditorCommand } from "../../schema/base/extension";

/** While it is active, edits become tracked changes under this author's name. */
export interface SuggestionModeState {
  active: boolean;
  author: string;
}

/** As the meta of a transaction it changes the fields that are given. */
export const suggestionModeKey = new PluginKey<SuggestionModeState>("suggestionMode");

/** The meta of transactions that track their changes themselves. */
export const SUGGESTION_META = "suggestionModeApplied";

export const isSuggestionModeActive = (state: EditorState): boolean =>
  suggestionModeKey.getState(state)?.active ?? false;

export const toggleSuggestionMode: EditorCommand = (state, dispatch) => {
  const mode = suggestionModeKey.getState(state);
  if (!mode) return false;
  dispatch?.(state.tr.setMeta(suggestionModeKey, { active: !mode.active }));
  return true;
};
