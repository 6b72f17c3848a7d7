/** Pixels left between a revealed line and the edge of the view, */
const MARGIN = 4;
/** and beside the caret: some of the words around it are in view as well. */
const SIDE_MARGIN = 40;
/** How far up a scrolling element is looked for. */
const MAX_ANCESTORS = 12;

/** Scrolls no further than it takes to bring a painted line, and the caret in it, into view. */
export function revealLine(
  line: Element,
  caretX: number,
  scrollContainer: HTMLElement | null | undefined,
): void {
  const container = scrollContainer ?? findScrollContainer(line);
  if (!container) return;
  const { top, bottom } = line.getBoundingClientRect();
  const visible = getVisibleRange(container);
  // What floats over the pages there would cover the words as they are written.
  const covered = Number.parseFloat(getComputedStyle(container).scrollPaddingBottom) || 0;
  const below = bottom - (visible.bottom - covered);
  if (top < visible.top) {
    container.scrollTop -= Math.ceil(visible.top - top + MARGIN);
  } else if (below > 0) {
    container.scrollTop += Math.ceil(below + MARGIN);
  }
  const left = container.getBoundingClientRect().left + container.clientLeft + SIDE_MARGIN;
  const right = left + container.clientWidth - 2 * SIDE_MARGIN;
  container.scrollLeft += Math.max(caretX - right, 0) + Math.min(caretX - left, 0);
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
