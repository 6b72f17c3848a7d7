/*
 * Turns a manuscript analysis into one list of entities with lookups by id and by name. Drafts are
 * gathered under lower-cased names, characters first and map nodes second, so that a node can
 * complete a character already known. Names and counts from the text analysis are added once the
 * drafts stand, because they are looked up by the same lower-cased key. Nothing is written back
 * into the analysis.
 */
import type {
  AnalysisCharacter,
  ManuscriptAnalysis,
  NlpAnalysis,
} from "../../services/records/manuscriptAnalysis";
import type { WorldMapNode, WorldMapNodeDetail } from "../../services/worldMapData";
import {
  type AnalysisEntity,
  type AnalysisEntityIndex,
  getCharacterId,
  getNodeId,
  isCharacterType,
} from "./AnalysisEntity";
import { completeCharacter, createCharacter } from "./describeCharacter";
import { buildMatchPatterns, getFirstName } from "./matchPatterns";
import { unionStrings } from "./mergeTexts";

/** An entity whose names are still being gathered. */
type EntityDraft = Omit<
  AnalysisEntity,
  "aliases" | "matchPatterns" | "otherPhrases" | "mentionCount"
>;

/** Joins what the parts of the analysis tell of the same people, places and things. */
export function buildEntityIndex({
  characterAnalysis,
  worldMap,
  nlpAnalysis,
}: ManuscriptAnalysis): AnalysisEntityIndex {
  const { nodes = [], details = {} } = worldMap ?? {};
  const drafts = new Map<string, EntityDraft>();
  for (const character of characterAnalysis?.characters ?? []) {
    const key = character.name?.toLowerCase();
    // The first character of a name stays; later ones of the same name are passed over, as are
    // those without a name.
    if (key && !drafts.has(key)) drafts.set(key, fromCharacter(character));
  }
  for (const node of nodes) {
    const key = node.name?.toLowerCase();
    if (!key) continue;
    const known = drafts.get(key);
    const detail = details[node.id];
    // A node whose name is taken joins the draft only when both are characters. The place "Will
    // Turner" therefore neither changes the person of that name nor gets an entry.
    if (!known) drafts.set(key, fromNode(node, detail));
    else if (isCharacterType(node.type) && isCharacterType(known.type)) {
      drafts.set(key, completeEntity(known, node, detail));
    }
  }

  const variants = buildAliasMap(nlpAnalysis);
  const counts = buildMentionCounts(nlpAnalysis);
  const phrases = nlpAnalysis?.consistency?.phrasesWithoutName ?? [];
  const entities = [...drafts].map(([key, draft]) => {
    // A merge writes the names of what was merged into the detail.
    const merged = unionStrings(
      details[draft.id]?.aliases,
      draft.graphNode && details[draft.graphNode.id]?.aliases,
    );
    // Aliases must be complete before this call, since the match patterns are made from them.
    const named = nameEntity(draft, unionStrings(variants.get(key), merged));
    // A phrase belongs to an entity when its first word is exactly one of the patterns, letter
    // case included. "Anna smiled" would go to "Anna" and also to "Anna Maria", whose first name
    // is a pattern too.
    const otherPhrases = phrases.filter((phrase) =>
      named.matchPatterns.includes(phrase.split(" ")[0] ?? ""),
    );
    const mentionCount = counts.get(key);
    return { ...named, mentionCount, ...(otherPhrases.length > 0 && { otherPhrases }) };
  });
  return indexEntities(entities);
}

const fromCharacter = (character: AnalysisCharacter): EntityDraft => ({
  id: getCharacterId(character),
  canonicalName: character.name ?? "",
  type: "Character",
  character,
  summary: character.summary,
  avatarUrl: character.avatarUrl,
});

const fromNode = (node: WorldMapNode, detail: WorldMapNodeDetail | undefined): EntityDraft => ({
  id: getNodeId(node),
  canonicalName: node.name ?? "",
  type: node.type ?? "",
  character: detail && isCharacterType(node.type) ? createCharacter(node, detail) : undefined,
  graphNode: node,
  detail,
  summary: detail?.description,
  avatarUrl: detail?.avatarUrl,
});

function completeEntity(
  entity: EntityDraft,
  graphNode: WorldMapNode,
  detail: WorldMapNodeDetail | undefined,
): EntityDraft {
  // Without a detail there is nothing to complete the character with, so the draft gains just its
  // node.
  if (!detail) return { ...entity, graphNode };
  const character = completeCharacter(entity.character, graphNode, detail);
  // The id and name of the first draft stay. Empty texts give way to the map, so Anna without a
  // summary gets "The heroine".
  return {
    ...entity,
    graphNode,
    detail: entity.detail ?? detail,
    character,
    summary: entity.summary || character.summary,
    avatarUrl: entity.avatarUrl || detail.avatarUrl,
  };
}

function nameEntity(draft: EntityDraft, aliases: string[]) {
  const { canonicalName, type } = draft;
  // "New York" is not called "New".
  const firstName = isCharacterType(type) ? getFirstName(canonicalName) : null;
  // For places and things null is passed on purpose: undefined would set off the default parameter
  // and bring the first name back.
  const matchPatterns = buildMatchPatterns(canonicalName, aliases, firstName);
  return { ...draft, aliases, matchPatterns };
}

function indexEntities(entities: readonly AnalysisEntity[]): AnalysisEntityIndex {
  // Entities that share an id become one entry here, the last of them, and the list is made from
  // this map to hold the same ones.
  const entityById = new Map(entities.map((entity) => [entity.id, entity]));
  // Keys are lower-cased, so a lookup must lower-case the found text first.
  const patterns = entities.flatMap((entity) =>
    entity.matchPatterns.map((pattern) => [pattern.toLowerCase(), entity] as const),
  );
  return { entityMap: new Map(patterns), entityList: [...entityById.values()], entityById };
}

/** The other ways in which the text writes a name, by the lower-cased name. */
export const buildAliasMap = (nlpAnalysis: NlpAnalysis | undefined): Map<string, string[]> =>
  new Map(
    nlpAnalysis?.consistency?.possibleNameVariants?.flatMap(({ canonical, variants }) =>
      canonical && variants?.length ? [[canonical.toLowerCase(), variants] as const] : [],
    ),
  );

/** How often a name stands in the text, by the lower-cased name. */
export function buildMentionCounts(nlpAnalysis: NlpAnalysis | undefined): Map<string, number> {
  const { topPeople = [], topPlaces = [], topOrganizations = [] } = nlpAnalysis?.entities ?? {};
  // If a name occurs more than once, the last count stands and is not added to the others. An
  // entry without text lands under the empty key, which no draft has.
  return new Map(
    [...topPeople, ...topPlaces, ...topOrganizations].map(({ text = "", count }) => [
      text.toLowerCase(),
      count,
    ]),
  );
}
