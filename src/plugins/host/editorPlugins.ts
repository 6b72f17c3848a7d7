import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { createAiHelperDockPlugin, createAiHelperPlugin } from "../aiHelper/createAiHelperPlugin";
import { ANALYSIS_PLUGIN_IDS } from "../analysis/analysisPlugins";
import { createCodexPlugin } from "../codex/createCodexPlugin";
import { createDialogueAttributionPlugin } from "../dialogue/createDialogueAttributionPlugin";
import { createEntityHighlightPlugin } from "../entities/createEntityHighlightPlugin";
import { createNavigationSidebarPlugin } from "../navigation/createNavigationSidebarPlugin";
import { createPacingHeatmapPlugin } from "../pacing/createPacingHeatmapPlugin";
import { createPovDecorationPlugin } from "../pointOfView/createPovDecorationPlugin";
import { createSpellCheckPlugin } from "../spelling/createSpellCheckPlugin";
import { createTensionArcPlugin } from "../tension/createTensionArcPlugin";
import { createWritingIntelligencePlugin } from "../writing/createWritingIntelligencePlugin";

// Made once: each book's editor gets the same ones.
const navigation = createNavigationSidebarPlugin();
const aiHelper = createAiHelperPlugin();
const aiHelperDock = createAiHelperDockPlugin();
const codex = createCodexPlugin();
const writingIntelligence = createWritingIntelligencePlugin();

/** What the author can switch on over the pages, by the ids of the switches. */
const ALL_PLUGINS: readonly (readonly [string, EditorPlugin])[] = [
  [ANALYSIS_PLUGIN_IDS.ENTITY_HIGHLIGHT, createEntityHighlightPlugin()],
  [ANALYSIS_PLUGIN_IDS.POV_DECORATION, createPovDecorationPlugin()],
  [ANALYSIS_PLUGIN_IDS.PACING_HEATMAP, createPacingHeatmapPlugin()],
  [ANALYSIS_PLUGIN_IDS.DIALOGUE_ATTRIBUTION, createDialogueAttributionPlugin()],
  [ANALYSIS_PLUGIN_IDS.TENSION_ARC, createTensionArcPlugin()],
  [ANALYSIS_PLUGIN_IDS.SPELL_CHECK, createSpellCheckPlugin()],
];

/** Whose editing plug-ins have to be in the text from the start, to be switched on later. */
export const BACKGROUND_PLUGINS: readonly EditorPlugin[] = [
  ...ALL_PLUGINS.map(([, plugin]) => plugin),
  aiHelper,
  writingIntelligence,
];

interface Switches {
  enabledPlugins: ReadonlySet<string>;
  isAiHelperPanelOpen: boolean;
  isWritingIntelligenceOn: boolean;
}

/** Those that are on, in the order in which they are drawn. */
export const listActivePlugins = ({
  enabledPlugins,
  isAiHelperPanelOpen,
  isWritingIntelligenceOn,
}: Switches): readonly EditorPlugin[] => [
  navigation,
  ...ALL_PLUGINS.filter(([id]) => enabledPlugins.has(id)).map(([, plugin]) => plugin),
  aiHelper,
  ...(isAiHelperPanelOpen ? [aiHelperDock] : []),
  ...(enabledPlugins.has(ANALYSIS_PLUGIN_IDS.CODEX) ? [codex] : []),
  ...(isWritingIntelligenceOn ? [writingIntelligence] : []),
];
