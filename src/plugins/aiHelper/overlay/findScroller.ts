/**
 * What scrolls an element: the nearest one around it whose content does not fit. When all of it fits,
 * the outermost one that could scroll.
 */
export function findScroller(element: Element): HTMLElement {
  let scroller = document.documentElement;
  for (let outer = element.parentElement; outer; outer = outer.parentElement) {
    if (!/auto|scroll/.test(getComputedStyle(outer).overflowY)) continue;
    scroller = outer;
    if (outer.scrollHeight > outer.clientHeight) break;
  }
  return scroller;
}
