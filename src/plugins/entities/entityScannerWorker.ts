/*
 * Searches text for entity names away from the page's thread. Each "scan" message is answered with
 * one "scan-result"; other messages are ignored.
 */
import type { PositionMap } from "../overlays/text/flattenText";
import {
  type EntityLookup,
  type EntityMatch,
  matchesFromText,
  type NamedEntity,
} from "./findEntities";

interface EntityScanRequest {
  type: "scan";
  payload: {
    id: string;
    combined: string;
    posMap: PositionMap;
    regexSource: string;
    regexFlags: string;
    lookupData: EntityLookup<NamedEntity>;
  };
}

export interface EntityScanResult {
  type: "scan-result";
  id: string;
  matches: EntityMatch[];
}

addEventListener("message", ({ data }: MessageEvent<EntityScanRequest>) => {
  if (data.type !== "scan") return;
  const { id, combined, posMap, regexSource, regexFlags, lookupData } = data.payload;
  // `matchAll` throws unless the flags contain "g", so they have to come along with the source.
  const pattern = new RegExp(regexSource, regexFlags);
  const matches = matchesFromText(combined, posMap, pattern, lookupData);
  // The id goes back unchanged, so that the answer can be told from those to other requests.
  postMessage({ type: "scan-result", id, matches } satisfies EntityScanResult);
});
