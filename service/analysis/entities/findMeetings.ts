import type { StoryEntity } from "./StoryEntity";

/** Two entities that are named on the same pages. */
export interface Meeting {
  ends: readonly [StoryEntity, StoryEntity];
  pages: number[];
}

/** More lines than that for each note make the map a ball of wool. */
const MOST_MEETINGS = 5;

/** Who meets whom: of each entity the meetings that matter most to it. */
export function findMeetings(entities: readonly StoryEntity[]): Meeting[] {
  const pagesOf = new Map(entities.map((entity) => [entity, new Set(entity.pages)]));
  const all = entities.flatMap((entity, index) =>
    entities.slice(index + 1).flatMap((other) => {
      // That two places are named together tells nothing of the story.
      if (entity.type === "Location" && other.type === "Location") return [];
      const pages = entity.pages.filter((page) => pagesOf.get(other)?.has(page));
      return pages.length > 0 ? { ends: [entity, other] as const, pages } : [];
    }),
  );
  const byWeight = all.toSorted((a, b) => b.pages.length - a.pages.length);
  const kept = new Set<Meeting>();
  for (const entity of entities) {
    const own = byWeight.filter(({ ends }) => ends.includes(entity));
    for (const meeting of own.slice(0, MOST_MEETINGS)) kept.add(meeting);
  }
  return byWeight.filter((meeting) => kept.has(meeting));
}
