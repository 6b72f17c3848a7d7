/*
 * Turns a book's entities, and what the pages tell of them, into the three parts of the analysis
 * that deal with people and places. Characters fill the character list, the speakers and the top
 * people, Locations the top places, while the map and the name variants take the entities whatever
 * their type. The lists keep the order of the input: "top" is true only if the caller has sorted
 * it.
 */
import type {
  ManuscriptAnalysis,
  NameCount,
} from "../../../src/services/records/manuscriptAnalysis";
import type { ToldByPages } from "../../../src/services/tellByPages";
import type { WorldMapData } from "../../../src/services/worldMapData";
import type { StoryEntity } from "./StoryEntity";

/** The figures speak for themselves: an invented description would hide them. */
export function describeEntities(
  entities: readonly StoryEntity[],
  told: ToldByPages,
): Pick<ManuscriptAnalysis, "worldMap" | "characterAnalysis" | "nlpAnalysis"> {
  const people = entities.filter(({ type }) => type === "Character");
  const places = entities.filter(({ type }) => type === "Location");
  return {
    worldMap: describeWorld(entities, told),
    characterAnalysis: { characters: people.map(({ id, name }) => ({ id, name })) },
    nlpAnalysis: {
      speakers: people
        .filter(({ speechCount }) => speechCount > 0)
        .map(({ id, name, speechCount }) => ({ id, text: name, count: speechCount })),
      entities: { topPeople: people.map(toCount), topPlaces: places.map(toCount) },
      consistency: {
        possibleNameVariants: entities.flatMap(({ name, forms, joinedForms = [] }) => {
          // The Set drops a spelling that stands in both lists, and the shown name is no variant
          // of itself. Whoever has no other spelling gives [], which flatMap leaves out.
          const variants = [...new Set([...forms, ...joinedForms])].filter((form) => form !== name);
          return variants.length > 0 ? { canonical: name, variants } : [];
        }),
        phrasesWithoutName: entities.flatMap(({ otherPhrases = [] }) => otherPhrases),
      },
    },
  };
}

const toCount = ({ id, name, mentionCount }: StoryEntity): NameCount => ({
  id,
  text: name,
  count: mentionCount,
});

function describeWorld(
  entities: readonly StoryEntity[],
  { links, timeline, relationships }: ToldByPages,
): WorldMapData {
  // At least 1, so that no entities or no mentions don't divide by zero. Scores run from 0 to 10
  // with one decimal: 25 mentions where the most are 100 give sqrt(0.25) = 0.5, so 5 and not 2.5.
  const mostMentions = Math.max(1, ...entities.map(({ mentionCount }) => mentionCount));
  return {
    nodes: entities.map(({ id, name, type }) => ({ id, name, type })),
    links,
    timeline,
    isToldByPages: true,
    details: Object.fromEntries(
      entities.map(({ id, description, role, mentionCount }) => [
        id,
        {
          id,
          ...(description && { description }),
          ...(role && { role }),
          // The root, or the hero would dwarf everybody else.
          importanceScore: Math.round(100 * Math.sqrt(mentionCount / mostMentions)) / 10,
          relationships: relationships.get(id),
        },
      ]),
    ),
  };
}
