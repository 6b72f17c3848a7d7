/*
 * Makes a changed copy of a book when an entity is deleted or merged into another. Both operations
 * describe their changes as functions on parts of the analysis, and one shared helper applies them
 * to the parts that exist. Untouched items are passed on as the same objects, which takeBackChange
 * needs, as it compares by identity. The book passed in is never altered.
 */
import type { BookRecord } from "../../services/records/bookRecord";
import type {
  AnalysisCharacter,
  ManuscriptAnalysis,
  NlpAnalysis,
} from "../../services/records/manuscriptAnalysis";
import type { WorldMapData, WorldMapNodeDetail } from "../../services/worldMapData";
import { type AnalysisEntity, getCharacterId, getNodeId, isCharacterType } from "./AnalysisEntity";
import { dedupeStrings, unionRelationships, unionStrings } from "./mergeTexts";

/** The book without an entity; links of the world map that name it stay. */
export function applyDeleteEntity(book: BookRecord, entityId: string): BookRecord {
  const { manuscriptAnalysis } = book;
  if (!manuscriptAnalysis) return book;
  return withAnalysis(book, {
    // Ids are compared through getCharacterId because a character may have none of its own, like
    // Will Turner, who is found as "char-will turner".
    characters: (characters) =>
      characters.filter((character) => getCharacterId(character) !== entityId),
    // The rest of the world map, such as its timeline and events, passes through as it is.
    worldMap: ({ nodes = [], details = {}, ...worldMap }) => ({
      ...worldMap,
      nodes: nodes.filter((node) => getNodeId(node) !== entityId),
      details: omitKeys(details, [entityId]),
    }),
    entities: ({ topPeople = [], topPlaces = [], topOrganizations = [] }) => ({
      topPeople: topPeople.filter(({ id }) => id !== entityId),
      topPlaces: topPlaces.filter(({ id }) => id !== entityId),
      topOrganizations: topOrganizations.filter(({ id }) => id !== entityId),
    }),
  });
}

/** The book in which `source` is a part of `target`, and only another name of it. */
export function applyMergeEntities(
  book: BookRecord,
  source: AnalysisEntity,
  target: AnalysisEntity,
): BookRecord {
  // A character joined with a map node goes by two ids, such as c1 and n1. Both are needed, or the
  // node would come back as an entity of its own.
  const sourceIds = [source.id, source.graphNode?.id];
  // A target without a node gets its detail under its own id. buildEntityIndex looks for aliases
  // under both ids and so finds them either way.
  const targetNodeId = target.graphNode?.id ?? target.id;
  return withAnalysis(book, {
    characters: (characters) => mergeCharacters(characters, source, target),
    // The merged detail is written after the source's keys are gone and replaces the target's
    // former one.
    worldMap: ({ nodes = [], details = {}, ...worldMap }) => ({
      ...worldMap,
      nodes: nodes.filter((node) => !sourceIds.includes(getNodeId(node))),
      details: {
        ...omitKeys(details, sourceIds),
        [targetNodeId]: mergeDetails(source, target),
      },
    }),
  });
}

/**
 * The functions get the present value of a part and return the new one. A merge gives no
 * `entities`, so the counted names stay as they were.
 */
interface AnalysisChanges {
  characters: (characters: AnalysisCharacter[]) => AnalysisCharacter[];
  worldMap: (worldMap: WorldMapData) => WorldMapData;
  entities?: (entities: NonNullable<NlpAnalysis["entities"]>) => NlpAnalysis["entities"];
}

/** Changes the parts that the analysis has; the others stay away. */
function withAnalysis(book: BookRecord, changes: AnalysisChanges): BookRecord {
  const { manuscriptAnalysis } = book;
  if (!manuscriptAnalysis) return book;
  const { characterAnalysis, worldMap, nlpAnalysis } = manuscriptAnalysis;
  // A shallow copy: parts that are not replaced below stay shared with the old book.
  const changed: ManuscriptAnalysis = { ...manuscriptAnalysis };
  if (characterAnalysis) {
    const characters = changes.characters(characterAnalysis.characters ?? []);
    changed.characterAnalysis = { ...characterAnalysis, characters };
  }
  if (worldMap) changed.worldMap = changes.worldMap(worldMap);
  if (nlpAnalysis?.entities && changes.entities) {
    changed.nlpAnalysis = { ...nlpAnalysis, entities: changes.entities(nlpAnalysis.entities) };
  }
  return { ...book, manuscriptAnalysis: changed };
}

const omitKeys = <Value>(record: Record<string, Value>, keys: readonly (string | undefined)[]) =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !keys.includes(key)));

function mergeCharacters(
  characters: readonly AnalysisCharacter[],
  source: AnalysisEntity,
  target: AnalysisEntity,
): AnalysisCharacter[] {
  const merged = mergeCharacter(source.character, target);
  // Decides whether the source's place in the list is needed for the target.
  const hasTarget = characters.some((character) => getCharacterId(character) === target.id);
  return characters.flatMap((character) => {
    const id = getCharacterId(character);
    // The list's own id and name are put back, as the merged record may be the source's when the
    // target has no character.
    if (id === target.id) return { ...merged, id: character.id, name: character.name };
    if (id !== source.id) return character;
    // A character that only the world map knew takes the place of the one that becomes part of it.
    const takesOver = !hasTarget && isCharacterType(target.type);
    // Merging c1 into n4 puts Lady Grey with id n4 where Anna stood. Merging c1 into the place n3
    // returns an empty list, which flatMap drops.
    return takesOver ? { ...merged, id: target.id, name: target.canonicalName } : [];
  });
}

function mergeCharacter(
  source: AnalysisCharacter | undefined,
  { character: target }: AnalysisEntity,
): AnalysisCharacter | undefined {
  // With one character at most there is nothing to join, and that one is returned unchanged.
  if (!source || !target) return target ?? source;
  const { personality, trivia } = target;
  // The target's values come first and empty texts are filled from the source. Lists within
  // personality and trivia are joined only if the target has that record; otherwise it stays
  // absent.
  return {
    ...target,
    summary: target.summary || source.summary,
    avatarUrl: target.avatarUrl || source.avatarUrl,
    personality: personality && {
      ...personality,
      traits: unionStrings(personality.traits, source.personality?.traits),
      interests: unionStrings(personality.interests, source.personality?.interests),
    },
    trivia: trivia && {
      ...trivia,
      likes: unionStrings(trivia.likes, source.trivia?.likes),
      dislikes: unionStrings(trivia.dislikes, source.trivia?.dislikes),
      favoriteFoods: unionStrings(trivia.favoriteFoods, source.trivia?.favoriteFoods),
      allergies: unionStrings(trivia.allergies, source.trivia?.allergies),
    },
    relationships: unionRelationships(target.relationships, source.relationships),
  };
}

function mergeDetails(source: AnalysisEntity, target: AnalysisEntity): WorldMapNodeDetail {
  // The source's name becomes an alias, so that the text is still searched for it. Anna merged
  // into Lady Grey gives "Anna" and "Annie".
  const aliases = dedupeStrings([...target.aliases, source.canonicalName, ...source.aliases]);
  const ownName = target.canonicalName.toLowerCase();
  // Later spreads win, so the target's fields override the source's. Descriptions are both kept,
  // the target's first: "A widow", a blank line, "The heroine".
  return {
    ...source.detail,
    id: target.id,
    ...target.detail,
    description:
      [target.detail?.description, source.detail?.description].filter(Boolean).join("\n\n") ||
      undefined,
    aliases: aliases.filter((alias) => alias.toLowerCase() !== ownName),
    summary: target.summary || source.summary,
    avatarUrl: target.avatarUrl || source.avatarUrl,
    traits: unionStrings(readTraits(target), readTraits(source)),
  };
}

/**
 * Traits may be one text or a list; "brave" becomes a list of one, ready for joining.
 */
const readTraits = ({ detail }: AnalysisEntity) => [detail?.traits ?? []].flat();
