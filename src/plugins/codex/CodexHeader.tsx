/*
 * Draws the panel's top bar with the book title, the switch for highlighting entities and the
 * state of saving. Closing the panel and switching the highlight both go through setPluginEnabled,
 * so the bar keeps no state of its own.
 */
import { PanelHeader } from "../../ui/PanelHeader";
import { Switch } from "../../ui/Switch";
import { useAnalysisData } from "../analysis/AnalysisData";
import { ANALYSIS_PLUGIN_IDS } from "../analysis/analysisPlugins";
import type { CodexStore } from "./notebook/CodexStore";

const { CODEX, ENTITY_HIGHLIGHT } = ANALYSIS_PLUGIN_IDS;

export function CodexHeader({ title, store }: { title: string; store: CodexStore }) {
  const { enabledPlugins, setPluginEnabled } = useAnalysisData();
  return (
    <PanelHeader
      title="Codex"
      closeLabel="Close Codex"
      onClose={() => setPluginEnabled(CODEX, false)}
    >
      <span className="ui-book" title={title}>
        {title}
      </span>
      <Switch
        title="Highlight entities in text"
        aria-label="Highlight entities in text"
        checked={enabledPlugins.has(ENTITY_HIGHLIGHT)}
        onChange={(isOn) => setPluginEnabled(ENTITY_HIGHLIGHT, isOn)}
      />
      <SaveStatus {...store} />
    </PanelHeader>
  );
}

/**
 * Shows one state at a time: a running save hides the last error, and an error hides the saved
 * mark.
 */
function SaveStatus({ isSaving, saveError, isLoaded }: CodexStore) {
  if (isSaving) {
    return (
      <small role="status" className="codex-header__saving">
        Saving…
      </small>
    );
  }
  if (saveError) {
    return (
      <small role="alert" className="codex-header__error">
        {saveError}
      </small>
    );
  }
  // React draws nothing for false, so the element stays empty until the notebook is loaded.
  return <small role="status">{isLoaded && "saved"}</small>;
}
