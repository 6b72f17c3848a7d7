import { type RefObject, useLayoutEffect } from "react";
import { focusablesIn } from "./moveFocus";
import { returnFreeKeyboard } from "./returnKeyboard";

/** Whether a dialog has taken the place of this part of the page: until it closes, no key is for it. */
export const isSilenced = (element: Element): boolean => element.closest("[inert]") !== null;

const FIELDS = "input, textarea, select, [role='combobox'], [role='switch']";

/**
 * Keeps keys, presses and screen readers inside `layer`, which lies directly in the page's body,
 * and gives the keyboard back when it goes.
 */
export function useModal(
  layer: RefObject<HTMLElement | null>,
  panel: RefObject<HTMLElement | null>,
): void {
  useLayoutEffect(() => {
    const box = panel.current;
    if (!box) return;
    const silenced = [...document.body.children].filter(
      (element) => element !== layer.current && !element.hasAttribute("inert"),
    );
    for (const element of silenced) element.setAttribute("inert", "");
    if (!box.contains(document.activeElement)) {
      const fields = focusablesIn(box).filter((element) => element.matches(FIELDS));
      (fields[0] ?? box).focus();
      // What is typed at once takes the place of what stands there.
      if (fields[0] instanceof HTMLInputElement || fields[0] instanceof HTMLTextAreaElement)
        fields[0].select();
    }
    return () => {
      ignoreDoubleClick();
      for (const element of silenced) element.removeAttribute("inert");
      returnFreeKeyboard();
    };
  }, [layer, panel]);
}

/** The second press of a double click that closed a layer is not for what lay below it. */
function ignoreDoubleClick(): void {
  const ignoreSecond = (event: MouseEvent) => {
    if (event.detail > 1) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (event.type === "mousedown") {
      for (const type of PRESSES) window.removeEventListener(type, ignoreSecond, true);
    }
  };
  for (const type of PRESSES) window.addEventListener(type, ignoreSecond, true);
}

const PRESSES = ["mousedown", "mouseup", "click", "dblclick"] as const;
