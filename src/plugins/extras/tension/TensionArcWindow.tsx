import "./TensionArcWindow.css";
import { FloatingWindow } from "../../../ui/FloatingWindow";
import { useAnalysisData } from "../../analysis/AnalysisData";
import { ANALYSIS_PLUGIN_IDS } from "../../analysis/analysisPlugins";
import { getTensionColor } from "../../tension/tensionLevel";
import { type TensionPoint, TensionSparkline } from "./TensionSparkline";

const { TENSION_ARC } = ANALYSIS_PLUGIN_IDS;
const NO_POINTS: readonly TensionPoint[] = [];

const LEVELS = [
  { from: 0, to: 29, meaning: "Low tension" },
  { from: 30, to: 69, meaning: "Medium tension" },
  { from: 70, to: 100, meaning: "High tension" },
];

/** The tension curve, beside the pages for as long as its overlay is on. */
export function TensionArcWindow() {
  const { analysisData, enabledPlugins, togglePlugin } = useAnalysisData();
  const points = analysisData?.tensionConflictAnalysis?.tensionData ?? NO_POINTS;
  if (!enabledPlugins.has(TENSION_ARC)) return null;
  return (
    <FloatingWindow
      className="tension-window"
      title="Tension Arc"
      closeLabel="Close tension arc window"
      onClose={() => togglePlugin(TENSION_ARC)}
    >
      <TensionSparkline data={points} />
      {points.length >= 2 && (
        <ul>
          {LEVELS.map(({ from, to, meaning }) => (
            <li key={meaning}>
              <i style={{ background: `rgb(${getTensionColor(from)})` }} />
              <span>
                {from} – {to}
              </span>
              {meaning}
            </li>
          ))}
        </ul>
      )}
    </FloatingWindow>
  );
}
