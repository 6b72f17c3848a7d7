/*
 * Checks the message that each kind of overlay gives for a book's analysis. A row holds the
 * overlay's id, the analysis and the expected tooltip, where null means that the overlay can be
 * used.
 */
import { expect, test } from "vitest";
import type { ManuscriptAnalysis } from "../../../services/records/manuscriptAnalysis";
import { getPluginDataStatus } from "./getPluginDataStatus";

/**
 * A place but no character: enough for the entity highlights, too little for the POV markers.
 */
const world = { nodes: [{ id: "1", name: "Quay", type: "Location" }] };

// Rows with something empty mark the borders: an empty `entities` object counts as data, an empty
// list of points doesn't.
test.each<[string, ManuscriptAnalysis | undefined, string | null]>([
  ["dialogue-attribution", undefined, null],
  ["spell-check", undefined, null],
  ["entity-highlight", undefined, "Missing data — run entity extraction first"],
  ["entity-highlight", { worldMap: world } as ManuscriptAnalysis, null],
  ["entity-highlight", { nlpAnalysis: { entities: {} } }, null],
  [
    "pov-decoration",
    { worldMap: world } as ManuscriptAnalysis,
    "Missing data — run entity extraction first",
  ],
  [
    "pacing-heatmap",
    { pacingAnalysis: { points: [] } },
    "Missing data — run pacing analysis first",
  ],
  ["tension-arc", {}, "Missing data — run tension analysis first"],
  [
    "tension-arc",
    { tensionConflictAnalysis: { summary: "A TECHNICAL ISSUE occurred" } },
    "Previous data lost to a failed re-run — force re-run to restore",
  ],
  [
    "tension-arc",
    { tensionConflictAnalysis: { tensionData: [], summary: "Calm" } },
    "Analysis returned no data — try re-running",
  ],
  ["tension-arc", { tensionConflictAnalysis: { tensionData: [{ chapter: 1, tension: 5 }] } }, null],
])("%s with %j: %s", (id, manuscriptAnalysis, tooltip) => {
  const status = getPluginDataStatus(id, { id: "book", manuscriptAnalysis });
  // Without a status the chain gives undefined, which `toBe` would not take for null.
  expect(status?.tooltip ?? null).toBe(tooltip);
});
