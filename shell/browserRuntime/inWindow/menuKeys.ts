import { COMMAND_KEY, describeShortcut, IS_MAC, signOf } from "../../../src/ui/shortcuts";
import type { DrawnItem } from "../windowMessages";
import type { MenuBar } from "./MenuBar";

/** With Ctrl or Cmd, these belong to the text field that has the focus. */
const TEXT_KEYS = /^([acvxyz]|Arrow\w+|Home|End|Backspace|Delete|Insert|Enter)$/i;
/** With Cmd, these hide the program and its windows, or lead to the next one. */
const MAC_KEYS = /^[hm`]$/i;

/**
 * Keys that the page leaves alone choose menu items. The browser's own ones are swallowed: they
 * would reload, close or cover the book.
 */
export function listenToKeys(target: Window, menuBar: MenuBar, choose: (id: number) => void): void {
  const handle = (event: KeyboardEvent) => {
    if (event.defaultPrevented) return;
    // Nothing else can be chosen while a dialog of ours waits for its answer, as with those of the system.
    const items = document.querySelector("dialog") ? [] : menuBar.items();
    const item = items.find(({ accelerator }) => matches(event, accelerator));
    if (!item?.listensToKeys && !isBrowserKey(event)) return;
    event.preventDefault();
    if (item?.listensToKeys) choose(item.id);
    else if (event.key === "F10") menuBar.focus();
  };
  target.addEventListener(
    "keydown",
    (event) => {
      if (event.key === "Escape" && menuBar.hasAttention()) {
        event.preventDefault();
        event.stopPropagation();
        menuBar.close();
      }
      // Added anew for every key, it runs behind all listeners of the page.
      target.removeEventListener("keydown", handle);
      target.addEventListener("keydown", handle);
    },
    { capture: true },
  );
}

/** `accelerator` is written as in "CommandOrControl+Shift+S". */
function matches(event: KeyboardEvent, accelerator: DrawnItem["accelerator"]): boolean {
  if (!accelerator) return false;
  const keys = accelerator.split("+");
  // "+" and "=" share a key on some keyboards, and both enlarge the page.
  const isPlus = event.key === "+";
  return (
    (isPlus ? "=" : signOf(event)) === keys.at(-1)?.toLowerCase() &&
    event[COMMAND_KEY] === keys.includes("CommandOrControl") &&
    (isPlus || event.shiftKey === keys.includes("Shift")) &&
    event.altKey === keys.includes("Alt")
  );
}

/** "=" stands for the plus key. */
export const showKeys = (accelerator: string): string =>
  describeShortcut(
    accelerator.replace("CommandOrControl", "Mod").replaceAll("+", "-").replace("=", "+"),
  );

export function isBrowserKey(event: KeyboardEvent): boolean {
  // Shift+F10 opens the menu of what has the focus.
  if (/^F\d+$/.test(event.key)) return !(event.key === "F10" && event.shiftKey);
  // AltGr, which types letters, looks like Ctrl+Alt.
  if (event[COMMAND_KEY] && !event.altKey)
    return !(TEXT_KEYS.test(signOf(event)) || (IS_MAC && MAC_KEYS.test(signOf(event))));
  return event.altKey && !IS_MAC && /^(ArrowLeft|ArrowRight|Home)$/.test(event.key);
}
