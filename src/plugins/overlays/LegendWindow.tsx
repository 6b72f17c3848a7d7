import "./LegendWindow.css";
import type { ReactNode } from "react";
import { FloatingWindow } from "../../ui/FloatingWindow";
import { useAnalysisData } from "../analysis/AnalysisData";

interface LegendWindowProps {
  title: string;
  closeLabel: string;
  /** The overlay, which ends with the window. */
  pluginId: string;
  legend: readonly LegendEntry[];
  /** Above the legend. */
  children?: ReactNode;
}

export interface LegendEntry {
  color: string;
  /** The figures that it stands for. */
  range?: string;
  meaning: string;
}

/** What the colours of an overlay say, beside the pages for as long as it is on. */
export function LegendWindow(props: LegendWindowProps) {
  const { title, closeLabel, pluginId, legend, children } = props;
  const { setPluginEnabled } = useAnalysisData();
  return (
    <FloatingWindow
      className="legend-window"
      data-keeps-place
      title={title}
      closeLabel={closeLabel}
      onClose={() => setPluginEnabled(pluginId, false)}
    >
      {children}
      {legend.length > 0 && (
        <ul>
          {legend.map(({ color, range, meaning }) => (
            <li key={meaning}>
              <i style={{ background: color }} />
              {range && <span>{range}</span>}
              {meaning}
            </li>
          ))}
        </ul>
      )}
    </FloatingWindow>
  );
}
