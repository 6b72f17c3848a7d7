/*
 * Turns a key press into a format action, or into undefined when the press means nothing here.
 */
import type { FormatAction } from "./formatAction";

const SHORTCUTS: ReadonlyMap<string, FormatAction> = new Map<string, FormatAction>([
  ["b", "bold"],
  ["i", "italic"],
  ["u", "underline"],
  ["=", "subscript"],
  ["l", { type: "alignment", value: "left" }],
  ["e", { type: "alignment", value: "center" }],
  ["r", { type: "alignment", value: "right" }],
  ["j", { type: "alignment", value: "both" }],
  ["k", "insertLink"],
]);

type Keys = Pick<KeyboardEvent, "key" | "ctrlKey" | "metaKey" | "altKey" | "shiftKey">;

/** What the keys that the tooltips promise stand for. */
export function formatShortcut(event: Keys): FormatAction | undefined {
  const { ctrlKey, metaKey, altKey, shiftKey } = event;
  // Ctrl and Cmd count alike. Alt rules a press out, as AltGr is reported as Ctrl+Alt on some
  // systems and types characters there.
  if (!(ctrlKey || metaKey) || altKey) return undefined;
  // With Shift or Caps Lock the key arrives as "B", which the map wouldn't find.
  const key = event.key.toLowerCase();
  // Most keyboards say "+" when Shift is held with "=".
  if (shiftKey && (key === "=" || key === "+")) return "superscript";
  return SHORTCUTS.get(key);
}
