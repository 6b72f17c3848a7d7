import type { MouseEvent } from "react";

/**
 * The menu key and Shift+F10 are pressed in the off-screen text. The menu that they ask for belongs
 * to the caret, or to what is selected: a right click there opens it.
 */
export function moveMenuToCaret(event: MouseEvent<HTMLElement>): void {
  const { target, currentTarget } = event;
  if (!(target instanceof Element) || !target.closest(".ProseMirror")) return;
  const mark = currentTarget.querySelector(".selection-overlay > *")?.getBoundingClientRect();
  if (!mark) return;
  event.preventDefault();
  const place = { clientX: mark.left + 1, clientY: mark.top + mark.height / 2 };
  document
    .elementFromPoint(place.clientX, place.clientY)
    ?.dispatchEvent(
      new window.MouseEvent("contextmenu", { ...place, bubbles: true, cancelable: true }),
    );
}
