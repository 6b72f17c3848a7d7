import { useMemo } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import type { AnalysisEntityIndex } from "./AnalysisEntity";
import { buildEntityIndex } from "./buildEntityIndex";

/** The same index until one of the analyses that it is made of is another. */
export function useAnalysisEntities(book: BookRecord): AnalysisEntityIndex {
  const { characterAnalysis, worldMap, nlpAnalysis } = book.manuscriptAnalysis ?? {};
  return useMemo(
    () => buildEntityIndex({ characterAnalysis, worldMap, nlpAnalysis }),
    [characterAnalysis, worldMap, nlpAnalysis],
  );
}
