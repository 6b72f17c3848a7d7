/** Pixels left between a revealed line and the edge of the view. */
const MARGIN = 4;
/** How far up a scrolling element is looked for. */
const MAX_ANCESTORS = 12;

/** Scrolls no further than it takes to bring a painted line, or the caret, into view. */
export function revealLine(line: Element, scrollContainer: HTMLElement | null | undefined): void {
  const container = scrollContainer ?? findScrollContainer(line);
  if (!container) return;
  const { top, bottom } = line.getBoundingClientRect();
  const visible = getVisibleRange(container);
  if (top < visible.top) {
    container.scrollTop -= Math.ceil(visible.top - top + MARGIN);
  } else if (bottom > visible.bottom) {
    container.scrollTop += Math.ceil(bottom - visible.bottom + MARGIN);
  }
}

/** What scrolls the page column: that itself or an element around it. */
export function findScrollContainer(painted: Element): HTMLElement | null {
  let element = painted.closest(".paged-editor__pages")?.parentElement ?? null;
  for (let i = 0; element && i < MAX_ANCESTORS; i++) {
    const { overflow, overflowY } = getComputedStyle(element);
    const canScroll = /auto|scroll/.test(overflow + overflowY);
    if (canScroll && element.scrollHeight > element.clientHeight) return element;
    element = element.parentElement;
  }
  return null;
}

/** From the container's top, or the foot of a toolbar that sticks there, to its bottom. */
export function getVisibleRange(container: HTMLElement): { top: number; bottom: number } {
  const { top, bottom } = container.getBoundingClientRect();
  const toolbars = [...container.children].filter(
    (child) => getComputedStyle(child).position === "sticky",
  );
  const feet = toolbars.map((toolbar) => toolbar.getBoundingClientRect().bottom);
  return { top: Math.max(top, ...feet), bottom };
}
