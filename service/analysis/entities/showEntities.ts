import type { BookRecord } from "../../../src/services/records/bookRecord";
import type { ManuscriptAnalysis } from "../../../src/services/records/manuscriptAnalysis";
import { type ToldByPages, tellByPages } from "../../../src/services/tellByPages";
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
  const told = tellByPages(shown, pageCritiques.length);
  return {
    ...analysis,
    pageEntityMentions: told.pageEntityMentions,
    ...(old && { manuscriptAnalysis: withEntities(old, shown, told) }),
  };
}

function withEntities(
  { worldMap, characterAnalysis, nlpAnalysis, ...others }: ManuscriptAnalysis,
  entities: readonly StoryEntity[],
  told: ToldByPages,
): ManuscriptAnalysis {
  if (entities.length === 0) return others;
  const now = describeEntities(entities, told);
  const { nodePositions, viewTransform } = worldMap ?? {};
  return {
    ...others,
    ...(worldMap && { worldMap: { ...now.worldMap, nodePositions, viewTransform } }),
    ...(characterAnalysis && { characterAnalysis: now.characterAnalysis }),
    ...(nlpAnalysis && { nlpAnalysis: now.nlpAnalysis }),
  };
}
