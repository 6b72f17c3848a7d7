import { ANALYSIS_KEYS, type AnalysisOptions } from "../../../services/records/analysisOptions";

/** In the page's own storage, as JSON: for all books. */
const STORAGE_KEY_SELECTIONS = "quilldesk.analysisSelections.v1";

/** What can be used of the author's last selection. */
export function loadStoredSelections(): Partial<AnalysisOptions> {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(STORAGE_KEY_SELECTIONS) || "{}");
    const entries = Object.entries(stored ?? {});
    return Object.fromEntries(entries.filter(([key, value]) => isKey(key) && isBoolean(value)));
  } catch {
    return {}; // no storage, or no JSON in it
  }
}

export function saveStoredSelections(selections: AnalysisOptions): void {
  try {
    localStorage.setItem(STORAGE_KEY_SELECTIONS, JSON.stringify(selections));
  } catch {
    // The selection holds until the book is closed.
  }
}

const isKey = (key: string) => (ANALYSIS_KEYS as readonly string[]).includes(key);
const isBoolean = (value: unknown) => typeof value === "boolean";
