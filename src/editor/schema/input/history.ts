import { history, redo, undo } from "prosemirror-history";
import { createExtension } from "../base/extension";

/** Undo steps kept, and the pause in milliseconds after which a change starts a new step. */
interface HistoryOptions {
  depth: number;
  newGroupDelay: number;
}

export const HistoryExtension = createExtension<HistoryOptions>({
  name: "history",
  defaultOptions: { depth: 100, newGroupDelay: 500 },
  onSchemaReady: (_context, options) => ({
    plugins: [history(options)],
    commands: { undo: () => undo, redo: () => redo },
    keyboardShortcuts: { "Mod-z": undo, "Mod-y": redo, "Mod-Shift-z": redo },
  }),
});
