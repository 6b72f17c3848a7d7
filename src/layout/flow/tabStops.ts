import { pixelsToTwips, twipsToPixels } from "../../model/units";
import type { FlowTabStop } from "./flowBlock";

export const DEFAULT_TAB_INTERVAL_TWIPS = 720;
/** Two stops closer than this are one. */
const SAME_STOP_TWIPS = 20;
/** How far behind the left indent there are default stops. */
const DEFAULT_STOPS_RANGE_TWIPS = 14400;
/** Pixels. A text that ends closer to a stop has reached it. */
const LEAST_TAB_WIDTH = 0.1;

/** The tab stops of a paragraph; lengths in twips, from the left edge of the text column. */
export interface TabStopContext {
  explicitStops?: readonly FlowTabStop[];
  defaultTabInterval?: number;
  leftIndent?: number;
}

export interface TabResult {
  /** Pixels. */
  width: number;
  leader?: FlowTabStop["leader"];
  /** "default" when the tab went to the next interval for want of a stop that has room. */
  alignment: FlowTabStop["val"] | "default";
  /** Where the stop is that the tab has led to, in pixels, when it is one of the paragraph's own. */
  ownStop?: number;
}

/** The width in pixels of a text that starts where the text behind the tab starts. */
export type MeasureText = (text: string) => number;

/**
 * Ascending: the explicit stops, one at the left indent, and behind them all the default stops, which
 * are counted from the edge of the column.
 */
export function computeTabStops({
  explicitStops = [],
  defaultTabInterval = DEFAULT_TAB_INTERVAL_TWIPS,
  leftIndent = 0,
}: TabStopContext): FlowTabStop[] {
  const stops = explicitStops.filter((stop) => stop.val !== "clear");
  const cleared = explicitStops.filter((stop) => stop.val === "clear");
  if (leftIndent > 0 && !hasStopAt(stops, leftIndent) && !hasStopAt(cleared, leftIndent)) {
    stops.push(startStop(leftIndent));
  }
  const lastStop = stops.reduce((last, { pos }) => Math.max(last, pos), leftIndent);
  const lastDefault = leftIndent + DEFAULT_STOPS_RANGE_TWIPS;
  let pos = Math.floor(lastStop / defaultTabInterval) * defaultTabInterval;
  while (pos < lastDefault) {
    pos += defaultTabInterval;
    if (!hasStopAt(stops, pos) && !hasStopAt(cleared, pos)) stops.push(startStop(pos));
  }
  return stops.sort((a, b) => a.pos - b.pos);
}

const startStop = (pos: number): FlowTabStop => ({ val: "start", pos, leader: "none" });
const isSameStop = (a: number, b: number) => Math.abs(a - b) < SAME_STOP_TWIPS;
const hasStopAt = (stops: readonly FlowTabStop[], pos: number) =>
  stops.some((stop) => isSameStop(stop.pos, pos));

/**
 * How wide a tab is that starts at `currentX` pixels. `followingText` is what stands between it and
 * the next tab: it ends at an "end" stop, stands astride a "center" stop, and has its decimal
 * separator at a "decimal" stop.
 */
export function calculateTabWidth(
  currentX: number,
  context: TabStopContext,
  followingText = "",
  measureText: MeasureText = () => 0,
  decimalSeparator = ".",
): TabResult {
  const reachedTwips = pixelsToTwips(currentX + LEAST_TAB_WIDTH);
  const stop = computeTabStops(context).find(({ pos }) => pos > reachedTwips);
  if (!stop) return defaultTab(currentX, context);
  if (stop.val === "bar") return { width: 0, leader: stop.leader, alignment: "bar" };

  let width = twipsToPixels(stop.pos) - currentX;
  if (stop.val === "center") width -= measureText(followingText) / 2;
  if (stop.val === "end") width -= measureText(followingText);
  if (stop.val === "decimal" && followingText.includes(decimalSeparator)) {
    width -= measureText(followingText.slice(0, followingText.indexOf(decimalSeparator)));
  }
  if (width < LEAST_TAB_WIDTH) return defaultTab(currentX, context);
  const tab: TabResult = { width, leader: stop.leader, alignment: stop.val };
  if (context.explicitStops?.includes(stop)) tab.ownStop = twipsToPixels(stop.pos);
  return tab;
}

function defaultTab(
  currentX: number,
  { defaultTabInterval = DEFAULT_TAB_INTERVAL_TWIPS }: TabStopContext,
): TabResult {
  const interval = twipsToPixels(defaultTabInterval);
  const width = interval - (currentX % interval);
  return { width: width > 0 ? width : interval, alignment: "default" };
}

const LEADER_CHARS = new Map([
  ["dot", "."],
  ["hyphen", "-"],
  ["underscore", "_"],
  ["middleDot", "\u00b7"],
]);

export const getLeaderChar = (leader: string | undefined) => LEADER_CHARS.get(leader ?? "");
