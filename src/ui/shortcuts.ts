type Keys = Pick<KeyboardEvent, "key" | "ctrlKey" | "metaKey" | "altKey" | "shiftKey"> & {
  code?: string;
};

export const IS_MAC = /Mac|iP(hone|[oa]d)/.test(globalThis.navigator?.platform ?? "");

/** What an event calls the key that goes with commands. On a Mac, Control has other uses. */
export const COMMAND_KEY = IS_MAC ? "metaKey" : "ctrlKey";

/** There, a press with Control is a right click. */
export const isRightClick = ({ button, ctrlKey }: Pick<MouseEvent, "button" | "ctrlKey">) =>
  button === 2 || (IS_MAC && ctrlKey);

/** By what a key is known to shortcuts: its sign, or for a letter of another alphabet the Latin one at its place. */
export function signOf({ key, code = "" }: Pick<Keys, "key" | "code">): string {
  const isForeign = /\p{L}/u.test(key) && !/\p{Script=Latin}/u.test(key);
  const [, letter] = /^Key(.)$/.exec(code) ?? [];
  return (isForeign && letter ? letter : key).toLowerCase();
}

/**
 * Whether these are the keys of a shortcut, written like "Mod-Shift-s": "Mod" is Cmd on a Mac, where Ctrl with a
 * letter moves the caret, and Ctrl elsewhere. With Caps Lock on, Shift makes letters small: it counts by itself.
 */
export function isShortcut(keys: Keys, shortcut: string): boolean {
  const { key, held } = readShortcut(shortcut);
  return (
    keys[COMMAND_KEY] === held.has("Mod") &&
    // Elsewhere it is the system's own key.
    (IS_MAC || !keys.metaKey) &&
    keys.altKey === held.has("Alt") &&
    keys.shiftKey === held.has("Shift") &&
    signOf(keys) === key
  );
}

/** As it stands in tooltips and menus: "Ctrl+Shift+S", on a Mac "⇧⌘S". */
export function describeShortcut(shortcut: string): string {
  const { key, held } = readShortcut(shortcut);
  const names = IS_MAC ? MAC_NAMES : NAMES;
  const modifiers = Object.entries(names).flatMap(([modifier, name]) =>
    held.has(modifier) ? name : [],
  );
  const keyName = key.length === 1 ? key.toUpperCase() : shortcut.slice(-key.length);
  return [...modifiers, keyName].join(IS_MAC ? "" : "+");
}

const NAMES = { Mod: "Ctrl", Alt: "Alt", Shift: "Shift" };
const MAC_NAMES = { Alt: "⌥", Shift: "⇧", Mod: "⌘" };

function readShortcut(shortcut: string) {
  const [key = "", ...modifiers] = shortcut.split(/-(?!$)/).reverse();
  return { key: key.toLowerCase(), held: new Set(modifiers) };
}
