/*
 * Translates the loosely shaped details of the world map into character records. A detail may hold
 * looks, nature and tastes in nested records or flat beside its other fields, and both forms end
 * in the same shape. Missing values are dropped before records are laid over each other, so that
 * an absent value never hides a present one.
 */
import type { AnalysisCharacter } from "../../services/records/manuscriptAnalysis";
import type {
  TextOrList,
  WorldMapAppearance,
  WorldMapNode,
  WorldMapNodeDetail,
  WorldMapPersonality,
  WorldMapTastes,
} from "../../services/worldMapData";

/** Gives a character what the world map knows and the character analysis does not. */
export function completeCharacter(
  character: AnalysisCharacter = {},
  node: WorldMapNode,
  detail: WorldMapNodeDetail,
): AnalysisCharacter {
  // Empty texts and lists count as unknown here and leave room for the map's values.
  const known = Object.entries(character).filter(([, value]) => !isMissing(value));
  // Known fields win whole, not part by part: Anna's personality with "calm" stays, and the map's
  // "brave" is not added to it.
  return { ...describeCharacter(detail), name: node.name, ...Object.fromEntries(known) };
}

/** The character that stands on the world map only. */
export const createCharacter = (
  node: WorldMapNode,
  detail: WorldMapNodeDetail,
): AnalysisCharacter => ({
  personality: readPersonality({}),
  trivia: readTastes({}),
  ...describeCharacter(detail),
  id: node.id,
  name: node.name,
});

/**
 * Zero, false and an empty record count as present.
 */
const isMissing = (value: unknown) =>
  value === undefined || value === null || value === "" || (Array.isArray(value) && !value.length);

/** Only the fields that the detail has. */
function describeCharacter(detail: WorldMapNodeDetail): AnalysisCharacter {
  const { age, appearance, height, weight, hair, style, personality, trivia } = detail;
  // An appearance given as plain text is taken as the style.
  const look = typeof appearance === "string" ? { style: appearance } : appearance;
  const flatLook = { height, weight, hair, style };
  const hasTraits = !isMissing(detail.traits) || detail.mbti || detail.alignment;
  const hasTastes = detail.likes || detail.dislikes || detail.favoriteFoods || detail.allergies;
  // Nested records go before flat fields. With no nested appearance, the hair "red" of n1 still
  // gives a look, in which height, weight and style are empty texts.
  const described: AnalysisCharacter = {
    id: detail.id,
    age: readText(age),
    sex: detail.sex,
    nationality: detail.nationality,
    ethnicity: detail.ethnicity,
    summary: detail.description || detail.summary,
    avatarUrl: detail.avatarUrl,
    appearance:
      look || Object.values(flatLook).some(Boolean) ? readLook(look ?? flatLook) : undefined,
    personality: personality || hasTraits ? readPersonality(personality ?? detail) : undefined,
    trivia: trivia || hasTastes ? readTastes(trivia ?? detail) : undefined,
    relationships: detail.relationships?.map((relationship) => ({ ...relationship })),
  };
  // Without this filter, an undefined personality or trivia would overwrite the empty records that
  // createCharacter lays beneath.
  return Object.fromEntries(Object.entries(described).filter(([, value]) => !isMissing(value)));
}

const readLook = ({ height, weight, hair, style }: WorldMapAppearance) => ({
  height: readText(height),
  weight: readText(weight),
  hair: readText(hair),
  style: readText(style),
});

/**
 * Called with an empty record, this still gives the full shape, with empty texts and lists.
 */
const readPersonality = (personality: WorldMapPersonality) => ({
  traits: readTexts(personality.traits),
  iqLevel: readText(personality.iqLevel),
  mbti: readText(personality.mbti),
  alignment: readText(personality.alignment),
  interests: readTexts(personality.interests),
  orientation: readText(personality.orientation),
  relationshipStatus: readText(personality.relationshipStatus),
});

const readTastes = ({ likes, dislikes, favoriteFoods, allergies }: WorldMapTastes) => ({
  likes: readTexts(likes),
  dislikes: readTexts(dislikes),
  favoriteFoods: readTexts(favoriteFoods),
  allergies: readTexts(allergies),
});

/**
 * Turns 30 into "30" and undefined into an empty text, not into the word "undefined".
 */
const readText = (value: string | number | undefined) => String(value ?? "");

/**
 * A single text becomes a list of one.
 */
const readTexts = (value: TextOrList = []) => (Array.isArray(value) ? value : [value]);
