/*
 * Joins the checking, which runs as a ProseMirror plugin, to the underlines, which are drawn as an
 * overlay. `followState` gets the key of the checker's state and the parts of it that matter for
 * the drawing, and `renderOverlay` draws from that state.
 */
import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { followState } from "../overlays/followState";
import { SpellCheckUnderline } from "./SpellCheckUnderline";
import {
  createSpellCheckPMPlugin,
  type SpellCheckState,
  spellCheckPluginKey,
} from "./spellCheckState";

/** Underlines the misspelled words on the pages. */
export const createSpellCheckPlugin = (): EditorPlugin<SpellCheckState | undefined> => ({
  id: "spell-check",
  name: "Spell Check",
  editingPlugins: [createSpellCheckPMPlugin()],
  ...followState(spellCheckPluginKey, (state) => [
    state.misspellings,
    state.itemsDoc,
    state.paused,
  ]),
  // Draws nothing while the state is absent, paused or without misspellings.
  renderOverlay: (context, state, view) =>
    state && !state.paused && state.misspellings.length > 0 ? (
      <SpellCheckUnderline
        context={context}
        misspellings={state.misspellings}
        itemsDoc={state.itemsDoc}
        view={view}
      />
    ) : null,
});
