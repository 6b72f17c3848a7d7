/*
 * Turns the entities of the analysis into the entries of the Codex. For each field describe asks
 * the entity's detail record, its character or its summary in turn, takes the first value it finds
 * and drops the fields that have none. The helpers bring single texts, lists and nested records to
 * one form, with undefined for nothing to tell.
 */
import type { AnalysisEntity } from "../../analysis/AnalysisEntity";
import type { CodexEntry } from "./CodexEntry";
import { hasValue } from "./fieldValues";

/** One entry for each entity, in the same order. */
export const toCodexEntities = (entities: readonly AnalysisEntity[]): CodexEntry[] =>
  entities.map((entity) => ({
    id: entity.graphNode?.id || entity.character?.id || entity.id,
    name: entity.canonicalName,
    type: entity.type,
    summary: entity.summary || entity.character?.summary,
    detail: describe(entity),
    analysisEntityId: entity.id,
    mentionCount: entity.mentionCount,
  }));

/**
 * The order of the sources differs: description and role ask detail first, nationality, age and
 * sex the character. As ?? moves on only from null and undefined, asString has to turn a blank
 * text into undefined.
 */
function describe({ character, detail = {}, summary, aliases }: AnalysisEntity) {
  const { personality } = character ?? {};
  const values: CodexEntry["detail"] = {
    description: asString(detail.description) ?? character?.summary ?? summary,
    role: asString(detail.role) ?? character?.role,
    nationality: character?.nationality ?? asString(detail.nationality),
    significance: asString(detail.significance) ?? asString(detail.role),
    appearance: appearanceText(character?.appearance ?? detail.appearance),
    traits: asStringArray(personality?.traits) ?? asStringArray(detail.traits),
    personality: personalityText(personality),
    age: character?.age ?? asString(detail.age),
    sex: character?.sex ?? asString(detail.sex),
    mbti: personality?.mbti ?? asString(detail.mbti),
    alignment: personality?.alignment ?? asString(detail.alignment),
    interests: asStringArray(personality?.interests) ?? asStringArray(detail.interests),
    aliases,
  };
  // Aliases may be an empty list, and such fields lose their key here like the undefined ones.
  return Object.fromEntries(Object.entries(values).filter(([, value]) => hasValue(value)));
}

/**
 * Stricter than hasValue, which lets a text of blanks count.
 */
const hasText = (value: unknown): value is string =>
  typeof value === "string" && value.trim() !== "";

const asString = (value: unknown): string | undefined => (hasText(value) ? value : undefined);

function asStringArray(value: unknown): string[] | undefined {
  // Wrapping and flattening treats a text and a list alike: "calm" and ["", "calm"] both give
  // ["calm"]. Anything that is not a text is dropped.
  const texts = [value].flat().filter(hasText);
  return texts.length > 0 ? texts : undefined;
}

type Appearance = NonNullable<AnalysisEntity["detail"]>["appearance"];

function appearanceText(appearance: Appearance): string | undefined {
  // A text passes unchanged; an empty one is removed later by the filter in describe.
  if (!appearance || typeof appearance === "string") return appearance;
  const { height, weight, hair, style } = appearance;
  // The order is fixed here, not by the record: hair "red" and height "tall" give "Height: tall ·
  // Hair: red". A missing or empty part is falsy and falls out in joinParts.
  return joinParts([
    height && `Height: ${height}`,
    weight && `Build: ${weight}`,
    hair && `Hair: ${hair}`,
    style && `Style: ${style}`,
  ]);
}

type Personality = NonNullable<AnalysisEntity["character"]>["personality"] | string;

/** Older analyses keep it as a text. */
function personalityText(personality: Personality): string | undefined {
  if (!personality || typeof personality === "string") return personality;
  const { mbti, alignment, iqLevel, orientation, relationshipStatus } = personality;
  return joinParts([
    mbti && `MBTI ${mbti}`,
    alignment,
    iqLevel && `IQ: ${iqLevel}`,
    orientation && `Orientation: ${orientation}`,
    relationshipStatus,
  ]);
}

/**
 * A record with nothing filled in joins to an empty text, which becomes undefined.
 */
const joinParts = (parts: readonly unknown[]) => parts.filter(hasText).join(" · ") || undefined;
