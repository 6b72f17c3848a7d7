import { history, redo, undo } from "prosemirror-history";
import type { Schema } from "prosemirror-model";
import { EditorState } from "prosemirror-state";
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

/**
 * To be called when a text goes. The toolkit remembers the plug-ins of the last one that was written in, and they
 * know the whole book: now it remembers those of an empty text.
 */
export function forgetWrittenText(schema: Schema): void {
  const empty = EditorState.create({ schema, plugins: [history()] });
  empty.apply(empty.tr.insertText(" "));
}
