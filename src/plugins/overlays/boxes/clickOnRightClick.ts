/**
 * Makes a right click on a marked word a click on its box, so that the menu key opens it as well. The
 * box itself may leave the word to the mouse. For one that is not `wanted`, the pages show their own menu.
 */
export function clickOnRightClick(
  pages: HTMLElement,
  boxes: HTMLElement,
  wanted: (box: HTMLElement) => boolean,
): () => void {
  const handle = (event: MouseEvent) => {
    const box = [...boxes.children].find((box) => isOver(event, box.getBoundingClientRect()));
    if (!(box instanceof HTMLElement) || !wanted(box)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    box.click();
  };
  pages.addEventListener("contextmenu", handle, { capture: true });
  return () => pages.removeEventListener("contextmenu", handle, { capture: true });
}

const isOver = ({ clientX: x, clientY: y }: MouseEvent, { left, right, top, bottom }: DOMRect) =>
  left <= x && x <= right && top <= y && y <= bottom;
