import { countOf } from "../../../src/model/countOf";
import type {
  ManuscriptAnalysis,
  NameCount,
} from "../../../src/services/records/manuscriptAnalysis";
import type { WorldMapData, WorldMapNodeDetail } from "../../../src/services/worldMapData";
import { findMeetings, type Meeting } from "./findMeetings";
import type { StoryEntity } from "./StoryEntity";

/** The figures speak for themselves: an invented description would hide them. */
export function describeEntities(
  entities: readonly StoryEntity[],
  pageCount: number,
): Pick<ManuscriptAnalysis, "worldMap" | "characterAnalysis" | "nlpAnalysis"> {
  const people = entities.filter(({ type }) => type === "Character");
  const places = entities.filter(({ type }) => type === "Location");
  return {
    worldMap: describeWorld(entities, pageCount),
    characterAnalysis: { characters: people.map(({ id, name }) => ({ id, name })) },
    nlpAnalysis: {
      speakers: people
        .filter(({ speechCount }) => speechCount > 0)
        .map(({ id, name, speechCount }) => ({ id, text: name, count: speechCount })),
      entities: { topPeople: people.map(toCount), topPlaces: places.map(toCount) },
      consistency: {
        possibleNameVariants: entities.flatMap(({ name, forms, joinedForms = [] }) => {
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

function describeWorld(entities: readonly StoryEntity[], pageCount: number): WorldMapData {
  const meetings = findMeetings(entities);
  const mostMentions = Math.max(1, ...entities.map(({ mentionCount }) => mentionCount));
  return {
    nodes: entities.map(({ id, name, type }) => ({ id, name, type })),
    links: meetings.map(({ ends: [source, target], pages }) => ({
      source: source.id,
      target: target.id,
      label: `Together on ${countOf(pages.length, "page")}`,
    })),
    details: Object.fromEntries(
      entities.map((entity) => [entity.id, describeEntity(entity, meetings, mostMentions)]),
    ),
    timeline: entities
      .filter(({ pages }) => pages.length > 0)
      .toSorted((a, b) => a.pages[0]! - b.pages[0]!)
      .map(({ id, name, pages: [first = 0] }) => ({
        progress: Math.round((first / pageCount) * 1000) / 10,
        type: "neutral",
        summary: `${name} is first named on page ${first + 1}.`,
        involvedCharacterIds: [id],
      })),
  };
}

const MOST_RELATIONSHIPS = 12;

function describeEntity(
  entity: StoryEntity,
  meetings: readonly Meeting[],
  mostMentions: number,
): WorldMapNodeDetail {
  const { id, description, role, mentionCount } = entity;
  const relationships = meetings
    .filter(({ ends }) => ends.includes(entity))
    .toSorted((a, b) => b.pages.length - a.pages.length)
    .slice(0, MOST_RELATIONSHIPS)
    .map(({ ends: [source, target], pages }) => ({
      targetName: (source === entity ? target : source).name,
      type: `Together on ${countOf(pages.length, "page")}`,
      description: listPages(pages),
    }));
  return {
    id,
    ...(description && { description }),
    ...(role && { role }),
    // The root, or the hero would dwarf everybody else.
    importanceScore: Math.round(100 * Math.sqrt(mentionCount / mostMentions)) / 10,
    ...(relationships.length > 0 && { relationships }),
  };
}

const MOST_STRETCHES = 12;

/** Reads like "Pages 3, 7–9, 12". */
function listPages(pages: readonly number[]): string {
  const stretches: { from: number; to: number }[] = [];
  for (const page of pages) {
    const last = stretches.at(-1);
    if (last?.to === page - 1) last.to = page;
    else stretches.push({ from: page, to: page });
  }
  const texts = stretches
    .slice(0, MOST_STRETCHES)
    .map(({ from, to }) => (from === to ? `${from + 1}` : `${from + 1}–${to + 1}`));
  const rest = stretches.length > MOST_STRETCHES ? " …" : "";
  return `${pages.length === 1 ? "Page" : "Pages"} ${texts.join(", ")}${rest}`;
}
