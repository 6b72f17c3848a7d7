/** What the editing screen does for keys, wherever the focus is. See `isShortcut`. */
export const EDITING_KEYS = {
  save: "Mod-s",
  focusMode: "Mod-Shift-f",
  spellCheck: "Mod-Shift-s",
} as const;
