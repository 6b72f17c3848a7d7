/*
 * Builds the two editor plug-ins of the helper: one draws the buttons over the pages, the other
 * docks the panel at the right. Both follow the state under aiHelperPluginKey, each with a list of
 * the values it depends on. With an empty selection the overlay's list holds true in place of the
 * two positions, so a moving caret does not alter those entries.
 */
import { Plugin } from "prosemirror-state";
import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { followState } from "../overlays/followState";
import { type AiHelperState, aiHelperPluginKey, aiHelperStateField } from "./aiHelperState";
import { AiHelperOverlay } from "./overlay/AiHelperOverlay";
import { AiHelperDockPanel } from "./panel/AiHelperDockPanel";
import { SuggestionTimer } from "./SuggestionTimer";

export const createAiHelperPMPlugin = (): Plugin<AiHelperState> =>
  new Plugin<AiHelperState>({
    key: aiHelperPluginKey,
    state: aiHelperStateField,
    view: (view) => new SuggestionTimer(view),
  });

/** The buttons beside the text that open the writing helper, and its keys. */
export const createAiHelperPlugin = (): EditorPlugin<AiHelperState | undefined> => ({
  id: "ai-helper",
  name: "AI Writing Helper",
  editingPlugins: [createAiHelperPMPlugin()],
  ...followState(aiHelperPluginKey, (state) => [
    state.panelOpen,
    state.indicator,
    state.selectionEmpty,
    state.selectionEmpty || state.selFrom,
    state.selectionEmpty || state.selTo,
  ]),
  // Without an editor view there is nothing to capture a passage from, so no overlay is drawn.
  renderOverlay: (context, state, view) =>
    view && <AiHelperOverlay context={context} state={state} editorView={view} />,
});

/** The helper's panel. To be in the list of plug-ins only while the panel is open. */
export const createAiHelperDockPlugin = (): EditorPlugin<AiHelperState | undefined> => ({
  id: "ai-helper-dock",
  name: "AI Writing Helper",
  editingPlugins: [createAiHelperPMPlugin()],
  ...followState(aiHelperPluginKey, (state) => [state.panelTarget, state.openings]),
  Panel: AiHelperDockPanel,
  panelConfig: { position: "right", defaultSize: 440, minSize: 340, maxSize: 720 },
});
