import { chainCommands } from "prosemirror-commands";
import type { ColorValue } from "../../../model/formatting";
import { isShortcut } from "../../../ui/shortcuts";
import type { EditorCommand } from "../../schema/base/extension";
import * as commands from "../../schema/commands";
import { clearFormatting } from "../../schema/marks/clearFormatting";
import { toggleMark } from "../../schema/marks/markCommands";
import { schema } from "../../schema/schema";
import { ALIGNMENT_OPTIONS, type Alignment } from "../options/paragraphs";
import type { CommandLook } from "./commandLook";
import type { SelectionFormatting, ToggledMark } from "./selectionFormatting";
import { WIDGET_COMMANDS } from "./widgetCommands";

/**
 * A command that formats the selected text. One record is its button, its keys, what it does and how one sees
 * that it holds; a mark says the last two by itself.
 */
export type FormatCommand = CommandLook &
  Readonly<{ action: string; icon: string }> &
  (
    | Readonly<{ mark: ToggledMark }>
    | Readonly<{ command: EditorCommand; isOn?: (formatting: SelectionFormatting) => boolean }>
  );

/** In the order of their buttons, by the group in which these stand. */
export const FORMAT_COMMANDS = {
  text: [
    { action: "bold", mark: "bold", name: "Bold", icon: "format_bold", keys: "Mod-b" },
    { action: "italic", mark: "italic", name: "Italic", icon: "format_italic", keys: "Mod-i" },
    {
      action: "underline",
      mark: "underline",
      name: "Underline",
      icon: "format_underlined",
      keys: "Mod-u",
    },
    { action: "strikethrough", mark: "strike", name: "Strikethrough", icon: "strikethrough_s" },
  ],
  script: [
    {
      action: "superscript",
      mark: "superscript",
      name: "Superscript",
      icon: "superscript",
      keys: "Mod-Shift-=",
    },
    {
      action: "subscript",
      mark: "subscript",
      name: "Subscript",
      icon: "subscript",
      keys: "Mod-=",
    },
  ],
  list: [
    {
      action: "bulletList",
      name: "Bullet List",
      icon: "format_list_bulleted",
      command: commands.toggleBulletList,
      isOn: ({ listState }: SelectionFormatting) => listState?.type === "bullet",
    },
    {
      action: "numberedList",
      name: "Numbered List",
      icon: "format_list_numbered",
      command: commands.toggleNumberedList,
      isOn: ({ listState }: SelectionFormatting) => listState?.type === "numbered",
    },
  ],
  indent: [
    {
      action: "outdent",
      name: "Decrease Indent",
      icon: "format_indent_decrease",
      command: chainCommands(commands.decreaseListLevel, commands.decreaseIndent()),
    },
    {
      action: "indent",
      name: "Increase Indent",
      icon: "format_indent_increase",
      command: chainCommands(commands.increaseListLevel, commands.increaseIndent()),
    },
  ],
  end: [
    {
      action: "clearFormatting",
      name: "Clear formatting",
      icon: "format_clear",
      command: clearFormatting,
    },
  ],
} as const satisfies Readonly<Record<string, readonly FormatCommand[]>>;

type CommandName = (typeof FORMAT_COMMANDS)[keyof typeof FORMAT_COMMANDS][number]["action"];

const ALL_COMMANDS: readonly (FormatCommand & { action: CommandName })[] =
  Object.values(FORMAT_COMMANDS).flat();

/** What the author asks for the selected text and its paragraphs. */
export type FormatAction =
  | CommandName
  | "insertLink"
  | { type: "alignment"; value: Alignment }
  /** A font's name or a CSS list of families. */
  | { type: "fontFamily"; value: string }
  /** Points. */
  | { type: "fontSize"; value: number }
  /** Gives the points that follow a size: every piece of the text has its own. */
  | { type: "fontSizeStep"; value: (points: number) => number }
  | { type: "textColor"; value: ColorValue }
  /** Six hex digits, or "none". */
  | { type: "highlightColor"; value: string }
  /** In 240ths of a line. */
  | { type: "lineSpacing"; value: number }
  /** The id of a paragraph style. */
  | { type: "applyStyle"; value: string };

export function findCommand(name: CommandName): EditorCommand {
  const found = ALL_COMMANDS.find(({ action }) => action === name)!;
  return "mark" in found ? toggleMark(schema.marks[found.mark]) : found.command;
}

/** Whether the command holds for the selected text; undefined for one that only acts. */
export const isOn = (command: FormatCommand, formatting: SelectionFormatting) =>
  "mark" in command ? Boolean(formatting[command.mark]) : command.isOn?.(formatting);

/** The marks that are switched on and off. */
export const TOGGLED_MARKS: readonly ToggledMark[] = ALL_COMMANDS.flatMap((command) =>
  "mark" in command ? command.mark : [],
);

const SHORTCUTS: readonly { keys?: string; action: FormatAction }[] = [
  ...ALL_COMMANDS,
  ...ALIGNMENT_OPTIONS.map(({ keys, value }) => ({
    keys,
    action: { type: "alignment", value } as const,
  })),
  { ...WIDGET_COMMANDS.insertLink, action: "insertLink" },
];

/** What the keys that the tooltips promise stand for. With a letter, Shift makes no difference. */
export function formatShortcut(event: KeyboardEvent): FormatAction | undefined {
  const { key, code, ctrlKey, metaKey, altKey } = event;
  const shiftKey = event.shiftKey && !/\p{L}/u.test(key);
  const pressed = { key, code, ctrlKey, metaKey, altKey, shiftKey };
  return SHORTCUTS.find(({ keys }) => keys && isShortcut(pressed, keys))?.action;
}
