import { keepStored, readStored } from "../../../services/pageStorage";
import { ANALYSIS_KEYS, type AnalysisOptions } from "../../../services/records/analysisOptions";

/** In the page's own storage, as JSON: for all books. */
const STORAGE_KEY_SELECTIONS = "quilldesk.analysisSelections.v1";

/** What can be used of the author's last selection. */
export function loadStoredSelections(): Partial<AnalysisOptions> {
  const entries = Object.entries(readStored(STORAGE_KEY_SELECTIONS) ?? {});
  return Object.fromEntries(entries.filter(([key, value]) => isKey(key) && isBoolean(value)));
}

export const saveStoredSelections = (selections: AnalysisOptions) =>
  keepStored(STORAGE_KEY_SELECTIONS, selections);

const isKey = (key: string) => (ANALYSIS_KEYS as readonly string[]).includes(key);
const isBoolean = (value: unknown) => typeof value === "boolean";
