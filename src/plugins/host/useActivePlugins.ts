import { useMemo, useSyncExternalStore } from "react";
import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { getAiHelperPanelOpen, subscribeAiHelperPanelOpen } from "../aiHelper/panelOpenFlag";
import { useAnalysisData } from "../analysis/AnalysisData";
import { listActivePlugins } from "./editorPlugins";

interface EditorSwitches {
  isWritingIntelligenceOn: boolean;
  isFocusMode: boolean;
}

/** What works in the editor and around it now. Another list begins all plug-ins anew. */
export function useActivePlugins(switches: EditorSwitches): readonly EditorPlugin[] {
  const { isWritingIntelligenceOn, isFocusMode } = switches;
  const { enabledPlugins } = useAnalysisData();
  const isAiHelperPanelOpen = useSyncExternalStore(
    subscribeAiHelperPanelOpen,
    getAiHelperPanelOpen,
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: without the bars, the pages stand elsewhere.
  return useMemo(
    () => listActivePlugins({ enabledPlugins, isAiHelperPanelOpen, isWritingIntelligenceOn }),
    [enabledPlugins, isAiHelperPanelOpen, isWritingIntelligenceOn, isFocusMode],
  );
}
