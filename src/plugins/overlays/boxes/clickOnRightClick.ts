/**
 * Makes a right click on a marked word a click on its box, so that the menu key opens it as well. The
 * box itself may leave the word to the mouse. When nothing is `wanted`, the pages show their own menu.
 */
export function clickOnRightClick(
  pages: HTMLElement,
  boxes: HTMLElement,
  wanted: () => boolean,
): () => void {
  const handle = (event: MouseEvent) => {
    if (!wanted()) return;
    const box = [...boxes.children].find((box) => isOver(event, box.getBoundingClientRect()));
    if (!(box instanceof HTMLElement)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    box.click();
  };
  pages.addEventListener("contextmenu", handle, { capture: true });
  return () => pages.removeEventListener("contextmenu", handle, { capture: true });
}

const isOver = ({ clientX: x, clientY: y }: MouseEvent, { left, right, top, bottom }: DOMRect) =>
  left <= x && x <= right && top <= y && y <= bottom;
