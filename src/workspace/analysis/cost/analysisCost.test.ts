/*
 * Pins down what a run costs, which ticked analyses survive the limits of book and service, and
 * what is accepted from a stored selection. The cost cases compare one string that spells out the
 * whole sum, so a wrong part shows up even where the total happens to be right.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import type { AnalysisKey } from "../../../services/records/analysisOptions";
import { defaultSelections, selectAnalyses } from "./analysisChoices";
import { effectiveOptions } from "./effectiveOptions";
import { estimateAnalysisCost, formatTokenLabel } from "./estimateAnalysisCost";
import { loadStoredSelections } from "./storedSelections";

/**
 * Sets all other keys to false, so toEqual also notices an analysis that should have been left
 * out.
 */
const only = (...keys: AnalysisKey[]) => selectAnalyses((key) => keys.includes(key));

// 20,000 and 20,001 words lie on either side of a tier's limit. The epic adds up as 6 × 3.5 = 21,
// plus 3 for depth and 1 × 2 × 3.5 = 7 for one second pass: 31.
test.each([
  ["the usual ones for a long novel", defaultSelections(), 90_000, false, "26 ×1.5 = 39 tokens"],
  ["the same in depth", defaultSelections(), 90_000, true, "26 ×1.5 + 15 = 54 tokens"],
  ["one for a short story", only("pacing"), 20_000, false, "1 ×0.5 = 1 token"],
  ["one for a little more", only("pacing"), 20_001, false, "1 ×1 = 1 token"],
  ["no second pass in depth", only("pacing"), 60_000, true, "1 ×1 + 3 = 4 tokens"],
  ["a critique of an epic", only("fullCritique"), 400_000, true, "6 ×3.5 + 10 = 31 tokens"],
  ["all", selectAnalyses(() => true), 60_000, false, "33 ×1 = 33 tokens"],
])("what %s costs", (_what, options, words, isDeep, expected) => {
  const cost = estimateAnalysisCost(options, words, isDeep);
  const extra = cost.deepAnalysisExtra ? ` + ${cost.deepAnalysisExtra}` : "";
  const total = formatTokenLabel(cost.totalCost);
  expect(`${cost.baseCost} ×${cost.wordCountTier.multiplier}${extra} = ${total}`).toBe(expected);
});

test("a run leaves out what the book goes without, and what the service can't do", () => {
  // Only "worldbuilding" is dropped on the book's word; "pacing" isn't among those a book can
  // switch off, so its false has no effect.
  const book = { id: "b", analysisOptions: { worldbuilding: false, pacing: false } };
  const ticked = only("worldbuilding", "pacing", "fullCritique");
  expect(effectiveOptions(ticked, book, undefined)).toEqual(only("pacing", "fullCritique"));
  const offered = { worldbuilding: "worldMap", pacing: "pacingAnalysis" };
  expect(effectiveOptions(ticked, book, offered)).toEqual(only("pacing"));
});

// The first case mixes a good entry with a value of the wrong type and a name that every object
// inherits.
test.each([
  ['{"pacing":false,"dialogue":"no","constructor":true}', { pacing: false }],
  ["[true]", {}],
  ["null", {}],
  ["{", {}],
])("of the stored selection %s only what is right counts", (stored, expected) => {
  vi.stubGlobal("localStorage", { getItem: () => stored });
  // Registered before the expectation, so the stub is removed even when that fails.
  onTestFinished(() => void vi.unstubAllGlobals());
  expect(loadStoredSelections()).toEqual(expected);
});
