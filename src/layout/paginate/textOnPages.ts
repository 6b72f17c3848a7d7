import type { LayoutPage, PageFragment } from "./documentLayout";

/**
 * Between which positions the text of a fragment stands; below 0 when it has none. That of a table is
 * the whole table on each of its pages.
 */
export function getTextRange(fragment: PageFragment): { start: number; end: number } {
  const { pmStart = -1, pmEnd = -1 } = fragment;
  if (fragment.kind !== "paragraph") return { start: pmStart, end: pmEnd };
  const { textStart = 0, textEnd = pmEnd - pmStart } = fragment;
  return { start: pmStart + textStart, end: pmStart + textEnd };
}

/** The indices of the pages on which a caret at `pos` can stand: two where a line ends with its page. */
export const findPagesAt = (pages: readonly LayoutPage[], pos: number): number[] =>
  pages.flatMap(({ fragments }, index) => {
    const [first, last] = [fragments[0], fragments.at(-1)];
    const isThere =
      first && last && getTextRange(first).start <= pos && pos <= getTextRange(last).end;
    return isThere ? index : [];
  });
