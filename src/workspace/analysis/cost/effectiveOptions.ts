import type { AnalysisOptions } from "../../../services/records/analysisOptions";
import type { BookRecord } from "../../../services/records/bookRecord";
import { selectAnalyses } from "./analysisChoices";

/** A book can do without these for good. */
const SWITCHED_OFF_BY_BOOK: readonly string[] = [
  "worldbuilding",
  "consistencyAnalysis",
  "spellingAnalysis",
  "repetitionAnalysis",
];

/** What a run makes of the author's selection. */
export const effectiveOptions = (selections: AnalysisOptions, { analysisOptions }: BookRecord) =>
  selectAnalyses(
    (key) =>
      selections[key] && !(SWITCHED_OFF_BY_BOOK.includes(key) && analysisOptions?.[key] === false),
  );
