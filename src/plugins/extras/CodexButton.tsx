import { useEffect, useState } from "react";
import { getFeatureFlags } from "../../services/session/getFeatureFlags";
import { ToolbarButton } from "../../ui/toolbar/ToolbarButton";
import { useAnalysisData } from "../analysis/AnalysisData";
import { ANALYSIS_PLUGIN_IDS } from "../analysis/analysisPlugins";
import { BookIcon } from "./toolbarIcons";

const { CODEX } = ANALYSIS_PLUGIN_IDS;

/** Opens and closes the Codex, where the service has it. */
export function CodexButton() {
  const { enabledPlugins, togglePlugin } = useAnalysisData();
  const isOpen = enabledPlugins.has(CODEX);
  if (!useHasCodex()) return null;
  return (
    <ToolbarButton
      active={isOpen}
      title={isOpen ? "Close Codex" : "Open Codex"}
      ariaLabel="Toggle Codex panel"
      onClick={() => togglePlugin(CODEX)}
    >
      <BookIcon />
    </ToolbarButton>
  );
}

/** False until the service has answered. */
function useHasCodex(): boolean {
  const [hasCodex, setHasCodex] = useState(false);
  useEffect(() => {
    let isGone = false;
    getFeatureFlags().then(({ codexEnabled }) => {
      if (!isGone) setHasCodex(codexEnabled !== false);
    });
    return () => {
      isGone = true;
    };
  }, []);
  return hasCodex;
}
