/*
 * Offers the list commands by name and by key. In a chain the first command that returns true ends
 * the work, so Tab tries the next cell, then the list level, and `insertTab` last. Where all
 * return false, the key is left to other bindings.
 */
import { chainCommands } from "prosemirror-commands";
import { amendCommand } from "../base/amendCommand";
import { createExtension, type EditorCommand, Priority } from "../base/extension";
import {
  backspaceExitList,
  decreaseListIndent,
  exitListOnEmptyEnter,
  increaseListIndent,
  insertTab,
  removeList,
  splitListItem,
  toggleList,
} from "../paragraphs/listCommands";
import { BULLET_LIST, NUMBERED_LIST } from "../paragraphs/listItems";
import { goToNextCell, goToPrevCell } from "../tables/cellNavigation";

export const ListExtension = createExtension({
  name: "list",
  priority: Priority.High,
  onSchemaReady: () => ({
    commands: {
      toggleBulletList: () => toggleList(BULLET_LIST),
      toggleNumberedList: () => toggleList(NUMBERED_LIST),
      increaseListLevel: () => scrolled(increaseListIndent),
      decreaseListLevel: () => scrolled(decreaseListIndent),
      removeList: () => removeList,
    },
    keyboardShortcuts: {
      Tab: chainCommands(goToNextCell, increaseListIndent, insertTab),
      "Shift-Tab": chainCommands(goToPrevCell, decreaseListIndent),
      // Left to the line break.
      "Shift-Enter": () => false,
      Enter: chainCommands(exitListOnEmptyEnter, splitListItem),
      Backspace: backspaceExitList,
    },
  }),
});

/**
 * Adds a scroll to the selection to what the command does; Tab and Shift-Tab run the same two
 * commands without it.
 */
const scrolled = (command: EditorCommand) => amendCommand(command, (tr) => tr.scrollIntoView());
