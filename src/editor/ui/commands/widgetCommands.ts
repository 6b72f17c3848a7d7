import { IS_MAC } from "../../../ui/shortcuts";
import type { CommandLook } from "./commandLook";

/** The commands that the widget carries out: they open something, or concern more than the selected text. */
export const WIDGET_COMMANDS = {
  print: { name: "Print", icon: "print", keys: "Mod-p" },
  insertImage: { name: "Image", icon: "image" },
  insertPageBreak: { name: "Page break", icon: "page_break", keys: "Mod-Enter" },
  insertTOC: { name: "Table of contents", icon: "format_list_numbered" },
  undo: { name: "Undo", icon: "undo", keys: "Mod-z" },
  redo: { name: "Redo", icon: "redo", keys: "Mod-y" },
  insertLink: { name: "Link", icon: "link", keys: "Mod-k" },
  find: { name: "Find", keys: "Mod-f" },
  // There, Cmd+H hides the program.
  replace: { name: "Replace", keys: IS_MAC ? "Mod-Alt-f" : "Mod-h" },
} as const satisfies Readonly<Record<string, CommandLook>>;
