/*
 * Shows which colour stands for which character while the POV markers are switched on. The colours
 * come from the same two steps that serve the markers, `buildCharacterNames` and then
 * `colorCharacters`, so legend and text agree.
 */
import { useMemo } from "react";
import { useAnalysisData } from "../analysis/AnalysisData";
import type { AnalysisEntityIndex } from "../analysis/AnalysisEntity";
import { ANALYSIS_PLUGIN_IDS } from "../analysis/analysisPlugins";
import { type LegendEntry, LegendWindow } from "../overlays/LegendWindow";
import { colorCharacters } from "./characterColor";
import { buildCharacterNames } from "./characterNames";

const { POV_DECORATION } = ANALYSIS_PLUGIN_IDS;

/** Whose colours stand beside the paragraphs, for as long as they do. */
export function PovWindow() {
  const { entities, enabledPlugins } = useAnalysisData();
  const legend = useMemo(() => listCharacters(entities), [entities]);
  // Must stay below the hooks, which have to run on every render.
  if (!enabledPlugins.has(POV_DECORATION)) return null;
  return (
    <LegendWindow
      title="POV Markers"
      closeLabel="Close POV markers window"
      pluginId={POV_DECORATION}
      legend={legend}
    />
  );
}

/** Who is named most comes first. */
function listCharacters({ entityList, entityById }: AnalysisEntityIndex): LegendEntry[] {
  const colors = colorCharacters(buildCharacterNames(entityList));
  return [...colors]
    .flatMap(([id, color]) => {
      // An id without an entity or a name is left out; a missing count sorts as 0, behind those
      // who are mentioned.
      const { canonicalName: meaning, mentionCount = 0 } = entityById.get(id) ?? {};
      return meaning ? { color, meaning, mentionCount } : [];
    })
    .sort((one, other) => other.mentionCount - one.mentionCount);
}
