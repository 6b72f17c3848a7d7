import { type RefObject, useCallback, useLayoutEffect, useState } from "react";

/** So many rows are there above and below those in view. */
const ROW_BUFFER = 6;

/**
 * Which rows of a long list are to be drawn, as for `slice`. All have the same height. The
 * list calls `updateRows` when it is scrolled.
 */
export function useRowsInView(list: RefObject<HTMLElement | null>, rowHeight: number) {
  const [rows, setRows] = useState({ first: 0, end: 0 });
  const updateRows = useCallback(() => {
    const { scrollTop = 0, clientHeight = 0 } = list.current ?? {};
    const first = Math.max(0, Math.floor(scrollTop / rowHeight) - ROW_BUFFER);
    const end = Math.ceil((scrollTop + clientHeight) / rowHeight) + ROW_BUFFER;
    setRows((before) => (before.first === first && before.end === end ? before : { first, end }));
  }, [list, rowHeight]);
  useLayoutEffect(() => {
    updateRows();
    const sizes = new ResizeObserver(updateRows);
    if (list.current) sizes.observe(list.current);
    return () => sizes.disconnect();
  }, [list, updateRows]);
  return { ...rows, updateRows };
}
