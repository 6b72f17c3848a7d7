import type { AnalysisKey, AnalysisOptions } from "../../src/services/records/analysisOptions";
import type { BookStatus } from "../../src/services/records/analysisStatus";
import type { BookRecord } from "../../src/services/records/bookRecord";
import type { OfferedAnalyses } from "../../src/services/records/featureFlags";
import type { ManuscriptAnalysis } from "../../src/services/records/manuscriptAnalysis";
import type { Bookshelf } from "../store/Bookshelf";
import type { TextAnalysis } from "./analyzeText";
import { keepNotedEntities } from "./entities/keepNotedEntities";
import { recognizeEntities, type StoryEntity } from "./entities/StoryEntity";
import { showEntities } from "./entities/showEntities";

/** Told beside the people and places: it has no place of its own on the screen. */
const BESIDE_NAMES = ["nlpAnalysis", "repetitionAnalysis", "noNames"];

/** The results that counting gives, by the option that asks for them. Each has one of its own, the first. */
const RESULTS = new Map<AnalysisKey, readonly [string, ...string[]]>([
  ["worldbuilding", ["worldMap", ...BESIDE_NAMES]],
  ["characterAnalysis", ["characterAnalysis", ...BESIDE_NAMES]],
  ["pacing", ["pacingAnalysis"]],
  ["tensionConflictAnalysis", ["tensionConflictAnalysis"]],
]);

const TOLD_BY_ENTITIES = new Set(["worldMap", "characterAnalysis", "nlpAnalysis"]);

export const COUNTED_ANALYSES: OfferedAnalyses = Object.fromEntries(
  [...RESULTS].map(([option, [own]]) => [option, own]),
);

export const canTellAnyOf = (options: Partial<AnalysisOptions>): boolean =>
  [...RESULTS.keys()].some((option) => options[option]);

/**
 * Keeps what a run has found, and answers what the book has now: results that this run was not
 * asked for stay. Without options it keeps the figures of the pages alone.
 */
export async function keepResults(
  books: Bookshelf,
  bookId: string,
  { names, figures, results }: TextAnalysis,
  options: Partial<AnalysisOptions> | undefined,
): Promise<BookStatus["analysisOptionStatus"]> {
  await keepNotedEntities(books, bookId);
  const entities = await books.updateSupplement<StoryEntity[]>(bookId, "entities", (known = []) =>
    recognizeEntities(known, names),
  );
  const { manuscriptAnalysis = {} } = await books.updateSupplement<Partial<BookRecord>>(
    bookId,
    "analysis",
    (old = {}) => {
      const told: ManuscriptAnalysis = { ...old.manuscriptAnalysis };
      const wanted = [...RESULTS].flatMap(([option, all]) => (options?.[option] ? all : []));
      for (const result of wanted) {
        if (results[result]) told[result] = results[result];
        // Filled in below.
        else if (TOLD_BY_ENTITIES.has(result)) told[result] ??= {};
        else delete told[result];
      }
      const analysis = {
        ...old,
        // One entry for each page: that they are there lets the map replay the story by pages.
        pageCritiques: Array.from({ length: figures.pageCount }, (_, index) => ({
          page: index + 1,
        })),
        ...(options && { manuscriptAnalysis: told }),
      };
      return showEntities(analysis, entities);
    },
  );
  await books.updateRecord(bookId, (record) => ({
    ...record,
    ...figures,
    pagesAnalysisComplete: true,
    ...(options && { manuscriptAnalysisComplete: true }),
  }));
  const status = [...RESULTS].map(([option, [own]]) => [
    option === "pacing" ? "pacingAnalysis" : option,
    { hasData: manuscriptAnalysis[own] !== undefined },
  ]);
  return Object.fromEntries(status);
}
