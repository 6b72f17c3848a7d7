import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { CodexPanel } from "./CodexPanel";

/** The author's notebook of the story's people, places and things, beside the pages. */
export const createCodexPlugin = (): EditorPlugin => ({
  id: "codex",
  name: "Codex",
  Panel: CodexPanel,
  panelConfig: {
    position: "right",
    defaultSize: 420,
    minSize: 320,
    maxSize: 720,
    resizable: true,
    collapsible: true,
    defaultCollapsed: false,
  },
});
