/*
 * Reads the loosely typed analysis of one character into a fixed shape, so that views needn't
 * check for missing parts. getSelectedNodeDetails picks the record by the node's id, puts empty
 * records where parts are absent or malformed, and reads the fields through the same few helpers.
 * The name comes from the node itself, so there is one to show even without a record.
 * Relationships have a second source, the links on the map, which linksOf brings into the same
 * form.
 */
import { isRecord } from "../../model/isRecord";
import type { WorldMapData } from "../../services/worldMapData";
import type { StoryLink, StoryNode } from "./graph/readStory";
import { readRecords, readText, readTexts } from "./readValues";

/** All that the analysis knows of a character. Texts are empty where it knows nothing. */
export interface CharacterDetails {
  name: string;
  age: string;
  sex: string;
  nationality: string;
  ethnicity: string;
  dateOfBirth: string;
  role: string;
  description: string;
  summary: string;
  significance: string;
  traits: string[];
  appearance: { text: string; height: string; weight: string; hair: string; style: string };
  personality: {
    traits: string[];
    interests: string[];
    orientation: string;
    iqLevel: string;
    alignment: string;
    mbti: string;
  };
  trivia: { likes: string[]; dislikes: string[]; favoriteFoods: string[]; allergies: string[] };
  relationships: Relationship[];
}

interface Relationship {
  targetName: string;
  type: string;
  description: string;
}

/** Where the analysis tells of no relationships, those on the map stand in: `links` are all on show. */
export function getSelectedNodeDetails(
  node: StoryNode,
  worldMap: WorldMapData | undefined,
  links: readonly StoryLink[],
): CharacterDetails {
  // A character without details becomes an empty record and takes the same path as the others, so
  // no separate case is needed.
  const detail = readRecord(worldMap?.details?.[node.id]);
  // The appearance can be a record or a single text. For a text such as "tall and grey" this gives
  // an empty record, so height and the rest stay empty, and the text itself goes into
  // appearance.text below.
  const appearance = readRecord(detail.appearance);
  const personality = readRecord(detail.personality);
  const trivia = readRecord(detail.trivia);
  // The two sources are not mixed: a single described relationship is enough to leave out the
  // links.
  const described = readRecords(detail.relationships).map(readRelationship);
  return {
    name: node.name,
    ...readFields(detail, [
      "age",
      "sex",
      "nationality",
      "ethnicity",
      "dateOfBirth",
      "role",
      "description",
      "summary",
      "significance",
    ]),
    traits: readTexts(detail.traits),
    appearance: {
      text: readText(detail.appearance),
      ...readFields(appearance, ["height", "weight", "hair", "style"]),
    },
    personality: {
      traits: readTexts(personality.traits),
      interests: readTexts(personality.interests),
      ...readFields(personality, ["orientation", "iqLevel", "alignment", "mbti"]),
    },
    trivia: {
      likes: readTexts(trivia.likes),
      dislikes: readTexts(trivia.dislikes),
      favoriteFoods: readTexts(trivia.favoriteFoods),
      allergies: readTexts(trivia.allergies),
    },
    relationships: described.length ? described : linksOf(node, worldMap, links),
  };
}

const readRecord = (value: unknown) => (isRecord(value) ? value : {});

/**
 * The field names are inferred from the list, which lets the result be spread into a typed object.
 * The cast is needed because Object.fromEntries forgets the names and knows its keys just as
 * strings.
 */
const readFields = <Field extends string>(
  record: Record<string, unknown>,
  fields: readonly Field[],
) =>
  Object.fromEntries(fields.map((field) => [field, readText(record[field])])) as Record<
    Field,
    string
  >;

const readRelationship = ({ targetName, type, description }: Record<string, unknown>) => ({
  targetName: readText(targetName),
  type: readText(type),
  description: readText(description),
});

function linksOf(
  node: StoryNode,
  worldMap: WorldMapData | undefined,
  links: readonly StoryLink[],
): Relationship[] {
  // Links carry ids, so the names are looked up in the raw nodes.
  const names = new Map(readRecords(worldMap?.nodes).map(({ id, name }) => [id, readText(name)]));
  // The node can be at either end, and the other end is the one to name: for "ines", a link from
  // ines to bell gives Bell, and one from quay to ines gives Quay. An empty name or label is
  // replaced as well as a missing one, since || is used and not ??.
  return links
    .filter(({ source, target }) => source === node.id || target === node.id)
    .map(({ source, target, label }) => ({
      targetName: names.get(source === node.id ? target : source) || "Unknown",
      type: label || "Connected",
      description: "",
    }));
}
