/*
 * Three tables describe the simple format buttons as data: which action a button sends, which icon
 * and name it shows, and which field of the selection's formatting lights it up. The shortcut is
 * only text to show; the keys themselves are matched in formatShortcut, so both places must change
 * together.
 */
import type { FormatAction } from "./formatAction";
import type { SelectionFormatting } from "./selectionFormatting";

export interface FormatButtonOption {
  /**
   * The intersection keeps the actions that are plain strings; one such as fontSize needs a value
   * and can't stand here.
   */
  action: FormatAction & string;
  /** What tells that it is on. */
  field?: keyof SelectionFormatting;
  icon: string;
  name: string;
  shortcut?: string;
}

export const TEXT_BUTTONS: readonly FormatButtonOption[] = [
  { action: "bold", field: "bold", icon: "format_bold", name: "Bold", shortcut: "Ctrl+B" },
  { action: "italic", field: "italic", icon: "format_italic", name: "Italic", shortcut: "Ctrl+I" },
  {
    action: "underline",
    field: "underline",
    icon: "format_underlined",
    name: "Underline",
    shortcut: "Ctrl+U",
  },
  { action: "strikethrough", field: "strike", icon: "strikethrough_s", name: "Strikethrough" },
];

export const SCRIPT_BUTTONS: readonly FormatButtonOption[] = [
  {
    action: "superscript",
    field: "superscript",
    icon: "superscript",
    name: "Superscript",
    shortcut: "Ctrl+Shift+=",
  },
  {
    action: "subscript",
    field: "subscript",
    icon: "subscript",
    name: "Subscript",
    shortcut: "Ctrl+=",
  },
];

/**
 * It has no field, because clearing is a deed and not a state that could be on.
 */
export const CLEAR_BUTTON: FormatButtonOption = {
  action: "clearFormatting",
  icon: "format_clear",
  name: "Clear formatting",
};
