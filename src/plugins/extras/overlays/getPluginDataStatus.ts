import type { BookRecord } from "../../../services/records/bookRecord";
import type { ManuscriptAnalysis } from "../../../services/records/manuscriptAnalysis";
import { ANALYSIS_PLUGIN_IDS } from "../../analysis/analysisPlugins";

interface MissingData {
  disabled: true;
  tooltip: string;
}

/** Why there is nothing for an overlay to show, or null when it can be used. */
export function getPluginDataStatus(
  pluginId: string,
  book: BookRecord | undefined,
): MissingData | null {
  const tooltip = explainMissingData(pluginId, book?.manuscriptAnalysis ?? {});
  return tooltip ? { disabled: true, tooltip } : null;
}

const NO_ENTITIES = "Missing data — run entity extraction first";

function explainMissingData(
  pluginId: string,
  { characterAnalysis, worldMap, nlpAnalysis, pacingAnalysis, ...analysis }: ManuscriptAnalysis,
): string | null {
  const hasCharacters = Boolean(characterAnalysis?.characters?.length);
  switch (pluginId) {
    case ANALYSIS_PLUGIN_IDS.ENTITY_HIGHLIGHT:
      return hasCharacters || worldMap?.nodes?.length || nlpAnalysis?.entities ? null : NO_ENTITIES;
    case ANALYSIS_PLUGIN_IDS.POV_DECORATION:
      return hasCharacters ? null : NO_ENTITIES;
    case ANALYSIS_PLUGIN_IDS.PACING_HEATMAP:
      return pacingAnalysis?.points?.length ? null : "Missing data — run pacing analysis first";
    case ANALYSIS_PLUGIN_IDS.TENSION_ARC:
      return explainMissingTension(analysis.tensionConflictAnalysis);
    default:
      return null;
  }
}

function explainMissingTension(
  tension: ManuscriptAnalysis["tensionConflictAnalysis"],
): string | null {
  if (!tension) return "Missing data — run tension analysis first";
  if (tension.tensionData?.length) return null;
  return /technical issue/i.test(tension.summary ?? "")
    ? "Previous data lost to a failed re-run — force re-run to restore"
    : "Analysis returned no data — try re-running";
}
