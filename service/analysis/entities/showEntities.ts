import type { BookRecord } from "../../../src/services/records/bookRecord";
import type { ManuscriptAnalysis } from "../../../src/services/records/manuscriptAnalysis";
import { describeEntities } from "./describeEntities";
import { type StoryEntity, shownEntities } from "./StoryEntity";

/**
 * The analysis with the entities as they are now, and with the places that the author gave them on
 * the map. Analyses that were never made stay absent, since the page takes an empty one for a result.
 */
export function showEntities(
  analysis: Partial<BookRecord>,
  entities: readonly StoryEntity[],
): Partial<BookRecord> {
  const { manuscriptAnalysis: old, pageCritiques = [] } = analysis;
  const shown = shownEntities(entities);
  const pageCount = pageCritiques.length;
  return {
    ...analysis,
    pageEntityMentions: namesByPage(shown, pageCount),
    ...(old && { manuscriptAnalysis: withEntities(old, shown, pageCount) }),
  };
}

function withEntities(
  { worldMap, characterAnalysis, nlpAnalysis, ...others }: ManuscriptAnalysis,
  entities: readonly StoryEntity[],
  pageCount: number,
): ManuscriptAnalysis {
  if (entities.length === 0) return others;
  const now = describeEntities(entities, pageCount);
  const { nodePositions, viewTransform } = worldMap ?? {};
  return {
    ...others,
    ...(worldMap && { worldMap: { ...now.worldMap, nodePositions, viewTransform } }),
    ...(characterAnalysis && { characterAnalysis: now.characterAnalysis }),
    ...(nlpAnalysis && { nlpAnalysis: now.nlpAnalysis }),
  };
}

/** One entry for each page, or the page can't replay the story. */
function namesByPage(
  entities: readonly StoryEntity[],
  pageCount: number,
): BookRecord["pageEntityMentions"] {
  const pages = Array.from({ length: pageCount }, (): { entities: string[] } => ({ entities: [] }));
  for (const { name, pages: named } of entities) {
    for (const page of named) pages[page]?.entities.push(name);
  }
  return pages;
}
