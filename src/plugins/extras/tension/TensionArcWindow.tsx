/*
 * Shows the tension sparkline with a legend of its colours while the tension overlay is enabled,
 * and nothing otherwise. Points and switches both come from the analysis context.
 */
import { useAnalysisData } from "../../analysis/AnalysisData";
import { ANALYSIS_PLUGIN_IDS } from "../../analysis/analysisPlugins";
import { type LegendEntry, LegendWindow } from "../../overlays/LegendWindow";
import { getTensionColor } from "../../tension/tensionLevel";
import { type TensionPoint, TensionSparkline } from "./TensionSparkline";

const { TENSION_ARC } = ANALYSIS_PLUGIN_IDS;
const NO_POINTS: readonly TensionPoint[] = [];

/**
 * Each colour is asked for at the lower end of its range, from the same function that colours the
 * curve, so the two agree.
 */
const LEVELS: readonly LegendEntry[] = [
  { color: `rgb(${getTensionColor(0)})`, range: "0 – 29", meaning: "Low tension" },
  { color: `rgb(${getTensionColor(30)})`, range: "30 – 69", meaning: "Medium tension" },
  { color: `rgb(${getTensionColor(70)})`, range: "70 – 100", meaning: "High tension" },
];

/** The tension curve, beside the pages for as long as its overlay is on. */
export function TensionArcWindow() {
  const { analysisData, enabledPlugins } = useAnalysisData();
  const points = analysisData?.tensionConflictAnalysis?.tensionData ?? NO_POINTS;
  if (!enabledPlugins.has(TENSION_ARC)) return null;
  // The sparkline draws a curve from two points on. With fewer it shows a sentence, and there are
  // no colours to explain.
  return (
    <LegendWindow
      title="Tension Arc"
      closeLabel="Close tension arc window"
      pluginId={TENSION_ARC}
      legend={points.length >= 2 ? LEVELS : []}
    >
      <TensionSparkline data={points} />
    </LegendWindow>
  );
}
