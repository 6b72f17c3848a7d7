/*
 * Sends the text, its position map, the pattern and a reduced lookup to the entity worker, and
 * waits for the matches. The payload built here has to fit what the worker reads.
 */
import { WorkerRequests } from "../overlays/rescan/WorkerRequests";
import type { PositionMap } from "../overlays/text/flattenText";
import type { EntityScanResult } from "./entityScannerWorker";
import type { EntityLookup, EntityMatch, NamedEntity } from "./findEntities";

/**
 * One instance serves all calls. "scan-result" is the type that the worker gives its answers.
 */
const scanner = new WorkerRequests<EntityScanResult>(
  () => new Worker(new URL("./entityScannerWorker.ts", import.meta.url), { type: "module" }),
  "scan-result",
);

/** Does what `matchesFromText` does, in a worker. */
export async function scanTextAsync(
  combined: string,
  posMap: PositionMap,
  pattern: RegExp,
  lookup: EntityLookup,
): Promise<EntityMatch[]> {
  const { source: regexSource, flags: regexFlags } = pattern;
  const lookupData = getLookupData(lookup);
  const request = { combined, posMap, regexSource, regexFlags, lookupData };
  return (await scanner.ask("scan", request)).matches;
}

/**
 * Messages to a worker are copied, so only the three fields that matching needs go along, not
 * every entity's patterns and phrases. The keys stay the same.
 */
const getLookupData = (lookup: EntityLookup): EntityLookup<NamedEntity> =>
  new Map(
    [...lookup].map(([key, { id, canonicalName, type }]) => [key, { id, canonicalName, type }]),
  );
