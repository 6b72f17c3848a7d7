import type { MouseEvent } from "react";

const PICTURE_FRAME = ".image-selection-overlay__body";
const OVER_PAGES = `${PICTURE_FRAME}, .paged-editor__plugin-overlays *`;

/**
 * The menu key and Shift+F10 are pressed in the off-screen text, and mean what is selected on the
 * pages, or the caret. A right click can land on what lies over the pages. Both are for the pages.
 */
export function moveMenuToPages(event: MouseEvent<HTMLElement>): void {
  const { target, currentTarget } = event;
  if (!(target instanceof Element)) return;
  const place = target.matches(OVER_PAGES)
    ? { clientX: event.clientX, clientY: event.clientY, pointerType: "mouse" }
    : target.closest(".ProseMirror") && findSelected(currentTarget);
  if (!place) return;
  event.preventDefault();
  document
    .elementsFromPoint(place.clientX, place.clientY)
    .find((element) => element.closest(".paged-editor__pages"))
    ?.dispatchEvent(new PointerEvent("contextmenu", { ...place, bubbles: true, cancelable: true }));
}

function findSelected(editor: HTMLElement) {
  const mark = editor.querySelector(`${PICTURE_FRAME}, .selection-overlay > *`);
  const box = mark?.getBoundingClientRect();
  // The menu leaves the line in view.
  return box && { clientX: box.left + 1, clientY: box.bottom - 1 };
}
