import { useEffect } from "react";
import { focusablesIn } from "./moveFocus";
import { isSilenced } from "./useModal";

/** What stands outside of all of these is a pane, too. */
const PANES =
  "nav, [role='navigation'], aside, main, [role='toolbar'], [role='dialog'], section[aria-labelledby]";

/**
 * F6 leads from one pane of the window to the next, and Shift+F6 back. From the text, where Tab
 * writes, nothing else leads to what stands behind it.
 */
export function usePaneKeys(): void {
  useEffect(() => {
    const handleKey = (event: KeyboardEvent) => {
      if (event.key !== "F6") return;
      event.preventDefault();
      const firsts = new Map<Element | null, HTMLElement>();
      for (const element of focusablesIn(document.body)) {
        const pane = element.closest(PANES);
        if (!firsts.has(pane) && !isSilenced(element)) firsts.set(pane, element);
      }
      const panes = [...firsts.keys()];
      const current = panes.indexOf(document.activeElement?.closest(PANES) ?? null);
      const next = panes.at((current + (event.shiftKey ? -1 : 1)) % panes.length);
      if (next !== undefined) firsts.get(next)?.focus();
    };
    // Before those who keep their keys to themselves.
    document.addEventListener("keydown", handleKey, true);
    return () => document.removeEventListener("keydown", handleKey, true);
  }, []);
}
