/*
 * Shows a toolbar button that switches the Codex in the shared set of enabled plugins. The button
 * keeps no state of its own, so it follows changes made elsewhere.
 */
import { useFeatureFlags } from "../../services/session/useFeatureFlags";
import { ToolbarButton } from "../../ui/toolbar/ToolbarButton";
import { useAnalysisData } from "../analysis/AnalysisData";
import { ANALYSIS_PLUGIN_IDS } from "../analysis/analysisPlugins";
import { BookIcon } from "./toolbarIcons";

const { CODEX } = ANALYSIS_PLUGIN_IDS;

/** Opens and closes the Codex, where the service has it. */
export function CodexButton() {
  const { enabledPlugins, togglePlugin } = useAnalysisData();
  const flags = useFeatureFlags();
  const isOpen = enabledPlugins.has(CODEX);
  // Nothing is shown while there are no flags. Once they are there, only an explicit false hides
  // the button; a missing `codexEnabled` does not.
  if (!flags || flags.codexEnabled === false) return null;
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
