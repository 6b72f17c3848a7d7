/*
 * Pins down where tab stops lie and how wide a tab gets, in two tables of cases. The first looks
 * at the positions from `computeTabStops` in twips, the second at the pixels that
 * `calculateTabWidth` makes of them with a simple text measure.
 */
import { expect, test } from "vitest";
import type { FlowTabStop } from "./flowBlock";
import { calculateTabWidth, computeTabStops, type TabStopContext } from "./tabStops";

const stop = (val: FlowTabStop["val"], pos: number, leader?: FlowTabStop["leader"]) => ({
  val,
  pos,
  leader,
});

// Stops less than 20 twips apart count as one: a cleared stop at 341 removes the one at the indent
// of 360, while 340 is just too far away. Default stops are multiples of 720 behind the last other
// stop or the indent, so an indent of -360 starts the count at -720 and gives 0 first.
test.each<[string, TabStopContext, number[]]>([
  ["only default stops", {}, [720, 1440, 2160]],
  [
    "default stops behind the last explicit one",
    { explicitStops: [stop("end", 1000)] },
    [1000, 1440, 2160],
  ],
  ["one at the left indent", { leftIndent: 360 }, [360, 720, 1440]],
  [
    "one at the column's edge, for a line that begins before it",
    { leftIndent: -360 },
    [0, 720, 1440],
  ],
  [
    "left of the left indent only explicit ones",
    { explicitStops: [stop("start", 300)], leftIndent: 900 },
    [300, 900, 1440],
  ],
  [
    "a cleared one at the indent",
    { explicitStops: [stop("clear", 341)], leftIndent: 360 },
    [720, 1440, 2160],
  ],
  [
    "a cleared one too far from the indent",
    { explicitStops: [stop("clear", 340)], leftIndent: 360 },
    [360, 720, 1440],
  ],
  ["a cleared default stop", { explicitStops: [stop("clear", 1440)] }, [720, 2160, 2880]],
])("tab stops: %s", (_what, context, positions) => {
  // The list runs on to 14400 twips behind the indent, so only its beginning is compared.
  expect(
    computeTabStops(context)
      .slice(0, 3)
      .map(({ pos }) => pos),
  ).toEqual(positions);
});

// Every character is 10 pixels wide; 15 twips are a pixel.
test.each<[string, number, FlowTabStop | null, string, object]>([
  ["the next default stop", 10, null, "word", { width: 38, alignment: "start", leader: "none" }],
  [
    "a start stop",
    10,
    stop("start", 1500, "dot"),
    "word",
    { width: 90, alignment: "start", leader: "dot" },
  ],
  ["an end stop", 10, stop("end", 1500), "word", { width: 50, alignment: "end" }],
  ["a center stop", 10, stop("center", 1500), "word", { width: 70, alignment: "center" }],
  ["a decimal stop", 10, stop("decimal", 1500), "12.50", { width: 70, alignment: "decimal" }],
  [
    "a decimal stop, without decimals",
    10,
    stop("decimal", 1500),
    "1250",
    { width: 90, alignment: "decimal" },
  ],
  [
    "an end stop without room for the text",
    10,
    stop("end", 1500),
    "a long word",
    { width: 38, alignment: "default" },
  ],
  ["a bar", 10, stop("bar", 1500), "word", { width: 0, alignment: "bar" }],
  [
    "a stop just reached",
    100,
    stop("start", 1500),
    "word",
    { width: 44, alignment: "start", leader: "none" },
  ],
  ["behind all stops", 1000, null, "word", { width: 8, alignment: "default" }],
])("a tab to %s", (_where, x, explicitStop, followingText, expected) => {
  const context = { explicitStops: explicitStop ? [explicitStop] : [] };
  // A stop at 1500 twips lies at 100 pixels. From 10, "word" leaves 90 - 40 = 50 before an end
  // stop; "a long word" would need 110, so the tab goes to the next multiple of 48 instead, which
  // is 38 away.
  const tab = calculateTabWidth(x, context, followingText, (text) => text.length * 10);
  expect(tab).toMatchObject(expected);
});
