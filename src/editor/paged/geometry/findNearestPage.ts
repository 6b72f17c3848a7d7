/** The index of the page that is nearest to a height of the window. */
export function findNearestPage({ children }: Element, clientY: number): number {
  // A long book has thousands of pages, and the mouse asks at every move.
  let from = 0;
  let to = children.length - 1;
  while (from < to) {
    const middle = Math.floor((from + to) / 2);
    const { bottom = 0 } = children[middle]?.getBoundingClientRect() ?? {};
    const { top = 0 } = children[middle + 1]?.getBoundingClientRect() ?? {};
    if ((bottom + top) / 2 < clientY) from = middle + 1;
    else to = middle;
  }
  return from;
}
