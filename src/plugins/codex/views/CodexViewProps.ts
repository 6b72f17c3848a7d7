import type { CodexEntry } from "../entries/CodexEntry";
import type { CodexStore } from "../notebook/CodexStore";
import type { CodexActions } from "../useCodexActions";

export interface CodexViewProps {
  store: CodexStore;
  /** The same list as long as the analysis is. */
  entries: readonly CodexEntry[];
  actions: CodexActions;
}
