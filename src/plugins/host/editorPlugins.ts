import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { createAiHelperDockPlugin, createAiHelperPlugin } from "../aiHelper/createAiHelperPlugin";
import { ANALYSIS_PLUGIN_IDS } from "../analysis/analysisPlugins";
import { createCodexPlugin } from "../codex/createCodexPlugin";
import { PLUGINS } from "../extras/overlays/analysisOverlays";
import { createNavigationSidebarPlugin } from "../navigation/createNavigationSidebarPlugin";
import { createWritingIntelligencePlugin } from "../writing/createWritingIntelligencePlugin";

// Made once: each book's editor gets the same ones.
const navigation = createNavigationSidebarPlugin();
const aiHelper = createAiHelperPlugin();
const aiHelperDock = createAiHelperDockPlugin();
const codex = createCodexPlugin();
const writingIntelligence = createWritingIntelligencePlugin();

/** Whose editing plug-ins have to be in the text from the start, to be switched on later. */
export const BACKGROUND_PLUGINS: readonly EditorPlugin[] = [
  ...PLUGINS.map(({ plugin }) => plugin),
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
  ...PLUGINS.filter(({ id }) => enabledPlugins.has(id)).map(({ plugin }) => plugin),
  aiHelper,
  ...(isAiHelperPanelOpen ? [aiHelperDock] : []),
  ...(enabledPlugins.has(ANALYSIS_PLUGIN_IDS.CODEX) ? [codex] : []),
  ...(isWritingIntelligenceOn ? [writingIntelligence] : []),
];
