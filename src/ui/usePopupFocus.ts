import { type RefObject, useLayoutEffect } from "react";
import { focusablesIn } from "./moveFocus";
import { isNewestLayer } from "./useDismiss";

/**
 * For the time that a popup is on the page. Opened with the mouse, it leaves the focus in the text
 * until an arrow key asks for it; opened with the keyboard, it has it at once.
 */
export function usePopupFocus(popup: RefObject<HTMLElement | null>, takesFocus: boolean): void {
  useLayoutEffect(() => {
    const box = popup.current;
    if (!box) return;
    if (takesFocus) focusablesIn(box)[0]?.focus();

    const handleKey = (event: KeyboardEvent) => {
      if (!isNewestLayer(box)) return;
      const items = focusablesIn(box);
      const next = box.contains(document.activeElement)
        ? event.key === "Tab" && tabAround(items, event.shiftKey)
        : { ArrowDown: items[0], ArrowUp: items.at(-1) }[event.key];
      if (!next) return;
      event.preventDefault();
      event.stopPropagation();
      next.focus();
    };
    document.addEventListener("keydown", handleKey, true);
    return () => document.removeEventListener("keydown", handleKey, true);
  }, [popup, takesFocus]);
}

/** Where Tab leads from either end of the popup, which has no neighbours on the page. */
function tabAround(items: HTMLElement[], isBackwards: boolean): HTMLElement | undefined {
  const [end, start] = isBackwards ? [items[0], items.at(-1)] : [items.at(-1), items[0]];
  return document.activeElement === end ? start : undefined;
}
