import type { CodexFieldKey } from "./codexFields";

/** Somebody or something in the author's notebook, as the analysis tells of it. */
export interface CodexEntry {
  /** That of the world map's node, where there is one: the author's texts are kept under it. */
  id: string;
  name: string;
  type: string;
  summary?: string;
  /** A text, or a list of texts for tags. Analyses write a number now and then. */
  detail: Partial<Record<CodexFieldKey, unknown>>;
  analysisEntityId: string;
  mentionCount?: number;
}
