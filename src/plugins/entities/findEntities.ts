import type { AnalysisEntity } from "../analysis/AnalysisEntity";
import { getHitRange, type PositionMap } from "../overlays/text/flattenText";
import type { TextRange } from "../overlays/text/textChange";
import { buildNamePattern, isLowerCase, toNameKey } from "../overlays/text/wholeWords";

/** One mention in the text. */
export interface EntityMatch extends TextRange {
  /** Of the mention: the entity's id and `from`. */
  id: string;
  entityId: string;
  entityName: string;
  entityType: string;
  matchedText: string;
}

/** By the key of a name. */
export type EntityLookup<Entity = AnalysisEntity> = ReadonlyMap<string, Entity>;

/** What a search has to know of an entity. */
export type NamedEntity = Pick<AnalysisEntity, "id" | "canonicalName" | "type">;

/** Null when there is no name of two letters or more. What it finds may be no name: ask the lookup. */
export const buildEntityRegex = (entities: readonly AnalysisEntity[]): RegExp | null =>
  buildNamePattern(
    entities.flatMap(({ matchPatterns, otherPhrases = [] }) => [...matchPatterns, ...otherPhrases]),
  );

/** A name that several entities have leads to the first one. */
export function buildPatternLookup(entities: readonly AnalysisEntity[]): EntityLookup {
  const lookup = new Map<string, AnalysisEntity>();
  for (const entity of entities) {
    for (const pattern of entity.matchPatterns) {
      const key = toNameKey(pattern);
      if (!lookup.has(key)) lookup.set(key, entity);
    }
  }
  return lookup;
}

export function matchesFromText(
  combined: string,
  posMap: PositionMap,
  pattern: RegExp,
  lookup: EntityLookup<NamedEntity>,
): EntityMatch[] {
  const matches: EntityMatch[] = [];
  for (const { 0: matchedText, index } of combined.matchAll(pattern)) {
    const entity = lookup.get(toNameKey(matchedText));
    if (!entity || isCommonWord(matchedText, entity)) continue;
    const range = getHitRange(posMap, index, index + matchedText.length);
    matches.push(createMatch(entity, range, matchedText));
  }
  return matches;
}

const createMatch = (
  { id, canonicalName, type }: NamedEntity,
  { from, to }: TextRange,
  matchedText: string,
): EntityMatch => ({
  id: getMatchId(id, from),
  from,
  to,
  entityId: id,
  entityName: canonicalName,
  entityType: type,
  matchedText,
});

export const getMatchId = (entityId: string, from: number) => `${entityId}:${from}`;

const PROPER_NAMES = new Set(["character", "location", "organization"]);

/** "will", "rose" and "bath" are no people and no places; a sword may well be the Sword. */
const isCommonWord = (text: string, { type, canonicalName }: NamedEntity) =>
  PROPER_NAMES.has(type.toLowerCase()) &&
  isLowerCase(text) &&
  !/\s/.test(text) &&
  !isLowerCase(canonicalName);
