/*
 * Draws a captioned bar chart whose drawing code is imported on demand. Until that has arrived
 * Suspense shows nothing, and the div already has the full height, so the content below doesn't
 * jump.
 */
import "./PanelChart.css";
import { Suspense } from "react";
import { lazyPart } from "../../ui/lazyPart";
import type { Bar } from "./Bars";

// The chart library is large, and the books come first.
const Bars = lazyPart(() => import("./Bars"));

interface PanelChartProps {
  caption: string;
  bars: readonly Bar[];
  height: number;
}

export const PanelChart = ({ caption, bars, height }: PanelChartProps) => (
  <figure className="panel-chart">
    <figcaption>{caption}</figcaption>
    <div style={{ height }}>
      <Suspense>
        <Bars label={caption} bars={bars} height={height} />
      </Suspense>
    </div>
  </figure>
);
