import type { EditorView } from "prosemirror-view";
import { useEffect } from "react";
import { useAnalysisData } from "../analysis/AnalysisData";
import { PLUGINS } from "../extras/overlays/analysisOverlays";

/** Gives each overlay what the analysis has for it, and nothing while it is off. */
export function useOverlayData(view: EditorView | undefined): void {
  const { entities, analysisData: analysis, enabledPlugins } = useAnalysisData();
  const { entityList } = entities;
  useEffect(() => {
    if (!view) return;
    const findings = { entities: entityList, analysis };
    for (const { id, show } of PLUGINS) show?.(view, enabledPlugins.has(id) ? findings : null);
  }, [view, enabledPlugins, entityList, analysis]);
}
