/*
 * Binds the editing keys: the toolkit's bindings are laid down first, and those for Enter,
 * Backspace, Delete and Mod-a replace them. A chain stops at the first command that returns true,
 * so Backspace deletes a selection, else clears indents, else joins backward and mends the join.
 */
import {
  baseKeymap,
  chainCommands,
  deleteSelection,
  joinBackward,
  joinForward,
  selectAll,
} from "prosemirror-commands";
import { amendCommand } from "../base/amendCommand";
import { createExtension, type EditorCommand, Priority } from "../base/extension";
import { mendJoin } from "../base/mendJoin";
import { changeCursorParagraph, cursorParagraphAttrs } from "../base/selectedParagraphs";
import { splitBlockClearBorders } from "../paragraphs/splitBlockClearBorders";

export const BaseKeymapExtension = createExtension({
  name: "baseKeymap",
  priority: Priority.Low,
  // A function, because `toolkitKeys` and `clearIndentOnBackspace` are constants set further down:
  // reading them while the module loads would throw.
  onSchemaReady: () => ({
    keyboardShortcuts: {
      ...toolkitKeys,
      Enter: splitBlockClearBorders,
      Backspace: chainCommands(
        deleteSelection,
        clearIndentOnBackspace,
        amendCommand(joinBackward, mendJoin),
      ),
      Delete: chainCommands(deleteSelection, amendCommand(joinForward, mendJoin)),
      "Mod-a": selectAll,
    },
  }),
});

/** Some of them join paragraphs, such as Ctrl+Backspace. Where text is selected, that is mended already. */
const toolkitKeys = Object.fromEntries(
  Object.entries(baseKeymap).map(([keys, command]) => [
    keys,
    amendCommand(command, (tr, { selection }) => (selection.empty ? mendJoin(tr) : tr)),
  ]),
);

/** The first Backspace at the start of an indented paragraph only takes its indents. */
const clearIndentOnBackspace: EditorCommand = (state, dispatch) => {
  const { $from, empty } = state.selection;
  const attrs = cursorParagraphAttrs(state);
  if (!empty || $from.parentOffset > 0 || !attrs) return false;
  const { indentLeft, indentFirstLine, hangingIndent } = attrs;
  // With an indentLeft of 720 the first press clears it; the second finds null, returns false here
  // and leaves the key to the join. A negative indent alone counts as none.
  if (!hangingIndent && !isAboveZero(indentLeft) && !isAboveZero(indentFirstLine)) return false;
  const cleared = { indentLeft: null, indentFirstLine: null, hangingIndent: null };
  dispatch?.(changeCursorParagraph(state, cleared).scrollIntoView());
  return true;
};

const isAboveZero = (twips: number | null) => twips !== null && twips > 0;
