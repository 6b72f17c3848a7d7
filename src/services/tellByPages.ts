import { countOf } from "../model/countOf";
import type { BookRecord } from "./records/bookRecord";
import type { WorldMapEvent, WorldMapLink, WorldMapRelationship } from "./worldMapData";

/** Somebody or something of the story, with the indices of the pages that name it, in their order. */
export interface PlacedEntity {
  id: string;
  name: string;
  type: string;
  pages: readonly number[];
}

/** What can be told of a story from nothing but who is named on which page. */
export interface ToldByPages {
  pageCount: number;
  links: WorldMapLink[];
  timeline: WorldMapEvent[];
  /** By the ids of the entities. */
  relationships: ReadonlyMap<string, WorldMapRelationship[]>;
  /** One entry for each page, or the map can't replay the story. */
  pageEntityMentions: NonNullable<BookRecord["pageEntityMentions"]>;
}

export function tellByPages(entities: readonly PlacedEntity[], pageCount: number): ToldByPages {
  const byPage = listByPage(entities, pageCount);
  const meetings = findMeetings(byPage);
  return {
    pageCount,
    links: meetings.map(({ ends: [source, target], pages }) => ({
      source: source.id,
      target: target.id,
      label: `Together on ${countOf(pages.length, "page")}`,
    })),
    timeline: entities
      .filter(({ pages }) => pages.length > 0)
      .toSorted((a, b) => a.pages[0]! - b.pages[0]!)
      .map(({ id, name, pages: [first = 0] }) => ({
        progress: Math.round((first / pageCount) * 1000) / 10,
        type: "neutral",
        summary: `${name} is first named on page ${first + 1}.`,
        involvedCharacterIds: [id],
      })),
    relationships: new Map(
      entities.map((entity) => [entity.id, listRelationships(entity, meetings)]),
    ),
    pageEntityMentions: byPage.map((named) => ({ entities: named.map(({ name }) => name) })),
  };
}

function listByPage(entities: readonly PlacedEntity[], pageCount: number): PlacedEntity[][] {
  const byPage = Array.from({ length: pageCount }, (): PlacedEntity[] => []);
  for (const entity of entities) {
    for (const page of entity.pages) byPage[page]?.push(entity);
  }
  return byPage;
}

/** Two entities that are named on the same pages. */
interface Meeting {
  ends: readonly [PlacedEntity, PlacedEntity];
  pages: number[];
}

/** More lines than that for each note make the map a ball of wool. */
const MOST_MEETINGS = 5;

/** Who meets whom: of each entity the meetings that matter most to it. */
function findMeetings(byPage: readonly (readonly PlacedEntity[])[]): Meeting[] {
  const all = new Map<PlacedEntity, Map<PlacedEntity, Meeting>>();
  for (const [page, named] of byPage.entries()) {
    for (const [index, entity] of named.entries()) {
      const ofEntity = all.get(entity) ?? new Map<PlacedEntity, Meeting>();
      all.set(entity, ofEntity);
      for (const other of named.slice(index + 1)) {
        // That two places are named together tells nothing of the story.
        if (entity.type === "Location" && other.type === "Location") continue;
        const meeting = ofEntity.get(other);
        if (meeting) meeting.pages.push(page);
        else ofEntity.set(other, { ends: [entity, other], pages: [page] });
      }
    }
  }
  const counts = new Map<PlacedEntity, number>();
  return [...all.values()]
    .flatMap((ofEntity) => [...ofEntity.values()])
    .sort((a, b) => b.pages.length - a.pages.length)
    .filter(({ ends }) => {
      const before = ends.map((entity) => counts.get(entity) ?? 0);
      for (const [index, entity] of ends.entries()) counts.set(entity, before[index]! + 1);
      return before.some((count) => count < MOST_MEETINGS);
    });
}

const MOST_RELATIONSHIPS = 12;

const listRelationships = (entity: PlacedEntity, meetings: readonly Meeting[]) =>
  meetings
    .filter(({ ends }) => ends.includes(entity))
    .slice(0, MOST_RELATIONSHIPS)
    .map(({ ends: [source, target], pages }) => ({
      targetName: (source === entity ? target : source).name,
      type: `Together on ${countOf(pages.length, "page")}`,
      description: listPages(pages),
    }));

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
