import type { EditorView } from "prosemirror-view";
import { useEffect, useMemo } from "react";
import type { ManuscriptAnalysis } from "../../services/records/manuscriptAnalysis";
import { useAnalysisData } from "../analysis/AnalysisData";
import { ANALYSIS_PLUGIN_IDS } from "../analysis/analysisPlugins";
import { setDialogueAttributionPaused } from "../dialogue/createDialogueAttributionPlugin";
import { updateEntityHighlightEntities } from "../entities/entityHighlightState";
import type { ChapterPacingPoint } from "../pacing/computeParagraphPacing";
import { updatePacingHeatmapData } from "../pacing/createPacingHeatmapPlugin";
import { buildCharacterNames } from "../pointOfView/characterNames";
import { updatePovCharacterNames } from "../pointOfView/createPovDecorationPlugin";
import { updateTensionArcData } from "../tension/createTensionArcPlugin";

const NONE: readonly never[] = [];
const NOBODY: ReadonlyMap<string, string> = new Map();

/**
 * Gives each overlay what the analysis has for it, and nothing while it is off. What an overlay has
 * been given before costs it nothing.
 */
export function useOverlayData(view: EditorView | undefined): void {
  const { entities, analysisData, enabledPlugins } = useAnalysisData();
  const { entityList } = entities;
  const { pacingAnalysis, tensionConflictAnalysis } = analysisData ?? {};
  const characterNames = useMemo(() => buildCharacterNames(entityList), [entityList]);
  const pacing = useMemo(() => listPacing(pacingAnalysis), [pacingAnalysis]);

  useEffect(() => {
    const isOn = enabledPlugins.has(ANALYSIS_PLUGIN_IDS.ENTITY_HIGHLIGHT);
    if (view) updateEntityHighlightEntities(view, isOn ? entityList : NONE);
  }, [view, enabledPlugins, entityList]);

  useEffect(() => {
    const isOn = enabledPlugins.has(ANALYSIS_PLUGIN_IDS.POV_DECORATION);
    if (view) updatePovCharacterNames(view, isOn ? characterNames : NOBODY);
  }, [view, enabledPlugins, characterNames]);

  useEffect(() => {
    const isOn = enabledPlugins.has(ANALYSIS_PLUGIN_IDS.PACING_HEATMAP);
    if (!view || (isOn && pacing.length === 0)) return;
    updatePacingHeatmapData(view, isOn ? pacing : NONE);
  }, [view, enabledPlugins, pacing]);

  useEffect(() => {
    if (!view) return;
    if (!enabledPlugins.has(ANALYSIS_PLUGIN_IDS.TENSION_ARC)) {
      updateTensionArcData(view, NONE);
    } else if (tensionConflictAnalysis?.tensionData?.length) {
      updateTensionArcData(view, tensionConflictAnalysis.tensionData);
    } else if (tensionConflictAnalysis) {
      console.warn(
        "[TensionArc] tensionConflictAnalysis exists but tensionData is empty: the analysis service may have returned its fallback result. Re-run analysis to retry.",
      );
    }
  }, [view, enabledPlugins, tensionConflictAnalysis]);

  const isDialogueOn = enabledPlugins.has(ANALYSIS_PLUGIN_IDS.DIALOGUE_ATTRIBUTION);
  useEffect(() => {
    if (view) setDialogueAttributionPaused(view, !isDialogueOn);
  }, [view, isDialogueOn]);
}

/** The service scores from 0 to 10, the heatmap shows percent. Analyses leave fields out now and then. */
const listPacing = (analysis: ManuscriptAnalysis["pacingAnalysis"]): ChapterPacingPoint[] =>
  (analysis?.points ?? []).map(({ chapter, pacingScore, wordCount }) => ({
    chapter: chapter ?? 0,
    wordCount,
    pacing: Math.round((pacingScore ?? 5) * 10),
  }));
