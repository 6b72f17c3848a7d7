import type { AnalysisKey, AnalysisOptions } from "../../../services/records/analysisOptions";
import type { BookRecord } from "../../../services/records/bookRecord";
import type { OfferedAnalyses } from "../../../services/records/featureFlags";
import { selectAnalyses } from "./analysisChoices";

/** A book can do without these for good. */
const SWITCHED_OFF_BY_BOOK: readonly string[] = [
  "worldbuilding",
  "consistencyAnalysis",
  "spellingAnalysis",
  "repetitionAnalysis",
];

/** What a run makes of the author's selection, where the service makes only the `offered` ones. */
export const effectiveOptions = (
  selections: AnalysisOptions,
  { analysisOptions }: BookRecord,
  offered: OfferedAnalyses | undefined,
) =>
  selectAnalyses(
    (key) =>
      selections[key] &&
      isOffered(key, offered) &&
      !(SWITCHED_OFF_BY_BOOK.includes(key) && analysisOptions?.[key] === false),
  );

/** A service that doesn't say what it makes makes all. */
export const isOffered = (key: AnalysisKey, offered: OfferedAnalyses | undefined): boolean =>
  !offered || key in offered;
