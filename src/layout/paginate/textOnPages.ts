import type { LayoutPage, PageFragment } from "./documentLayout";

/** Between which positions the text of a fragment stands; below 0 when it has none. */
export function getTextRange(fragment: PageFragment): { start: number; end: number } {
  const { pmStart = -1, pmEnd = -1 } = fragment;
  const { textStart = 0, textEnd = pmEnd - pmStart } = fragment;
  return { start: pmStart + textStart, end: pmStart + textEnd };
}

/** The indices of the pages on which a caret at `pos` can stand: two where a line ends with its page. */
export const findPagesAt = (pages: readonly LayoutPage[], pos: number): number[] =>
  pages.flatMap((page, index) => (isOnPage(page, pos) ? index : []));

/** Whether a caret at `pos` can stand there. */
export function isOnPage({ fragments }: LayoutPage, pos: number): boolean {
  const [first, last] = [fragments[0], fragments.at(-1)];
  return (
    first !== undefined &&
    last !== undefined &&
    getTextRange(first).start <= pos &&
    pos <= getTextRange(last).end
  );
}
