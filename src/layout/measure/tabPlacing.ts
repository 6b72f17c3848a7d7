import { pixelsToTwips } from "../../model/units";
import { isBlockImageRun, isPlacedImageRun } from "../flow/floatingZones";
import type { FlowRun, FlowTabStop } from "../flow/flowBlock";
import type { RenderContext } from "../flow/renderContext";
import { getFieldText } from "../flow/renderContext";
import { calculateTabWidth, type MeasureText, type TabResult } from "../flow/tabStops";
import { measureTextWidth } from "./textMetrics";

export interface TabPlacingOptions {
  tabStops?: readonly FlowTabStop[];
  /** Twips. */
  tabInterval?: number;
  /** Pixels. */
  leftIndentPx: number;
  columnWidth: number;
  context: RenderContext;
}

/** The tab at `index` of a line's runs, which starts at `x` pixels from the text column's edge. */
export function placeTab(
  runs: readonly FlowRun[],
  index: number,
  x: number,
  { tabStops, tabInterval, leftIndentPx, columnWidth, context }: TabPlacingOptions,
): TabResult {
  const run = runs[index];
  const stops =
    run?.kind === "tab" && run.position
      ? { explicitStops: [{ ...run.position, pos: getPlace(run.position, columnWidth) }] }
      : {
          explicitStops: tabStops,
          defaultTabInterval: tabInterval,
          leftIndent: Math.round(pixelsToTwips(leftIndentPx)),
        };
  const following = getRunsAfterTab(runs, index);
  const text = following.map((run) => getShownText(run, context)).join("");
  return calculateTabWidth(x, stops, text, createMeasureText(following, context));
}

/** In twips from the left edge of the column. */
function getPlace({ val }: Pick<FlowTabStop, "val">, columnWidth: number): number {
  if (val === "end") return pixelsToTwips(columnWidth);
  return val === "center" ? pixelsToTwips(columnWidth / 2) : 0;
}

/** What stands between the tab and the next one. */
function getRunsAfterTab(runs: readonly FlowRun[], tabIndex: number): readonly FlowRun[] {
  let end = tabIndex + 1;
  while (end < runs.length && runs[end]?.kind !== "tab" && runs[end]?.kind !== "lineBreak") end++;
  return runs.slice(tabIndex + 1, end);
}

/** Measures a beginning of the runs' joined text, each run in its own font, with its pictures. */
function createMeasureText(runs: readonly FlowRun[], context: RenderContext): MeasureText {
  return (text) => {
    let width = 0;
    let rest = text.length;
    for (const run of runs) {
      const shown = getShownText(run, context);
      if (shown.length > rest && (run.kind === "text" || run.kind === "field")) {
        return width + measureTextWidth(shown.slice(0, rest), run);
      }
      width += getRunWidth(run, context);
      rest -= shown.length;
    }
    return width;
  };
}

/** The room that anything but a tab takes on its line, in pixels. */
export function getRunWidth(run: FlowRun, context: RenderContext): number {
  if (run.kind === "text" || run.kind === "field") {
    return measureTextWidth(getShownText(run, context), run);
  }
  const isOnLine = run.kind === "image" && !isPlacedImageRun(run) && !isBlockImageRun(run);
  return isOnLine ? run.width : 0;
}

function getShownText(run: FlowRun, context: RenderContext): string {
  if (run.kind === "text") return run.text;
  return run.kind === "field" ? getFieldText(run, context) : "";
}
