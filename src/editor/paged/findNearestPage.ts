/** The index of the page at a height of the window, or of the next one below it. */
export function findNearestPage({ children }: Element, clientY: number): number {
  // A long book has thousands of pages, and the mouse asks at every move.
  let from = 0;
  let to = children.length - 1;
  while (from < to) {
    const middle = Math.floor((from + to) / 2);
    if ((children[middle]?.getBoundingClientRect().bottom ?? 0) < clientY) from = middle + 1;
    else to = middle;
  }
  return from;
}
