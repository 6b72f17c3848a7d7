import { type KeyboardEvent, type ReactNode, useEffect, useMemo, useRef } from "react";
import { useRowsInView } from "../../ui/useRowsInView";
import type { PagePictures } from "./PagePictures";
import { usePinnedPages } from "./usePinnedPages";

interface PictureListProps {
  pictures: PagePictures;
  /** To be another value when the rows show other pages. */
  rows: unknown;
  rowCount: number;
  rowHeight: number;
  /** Comes into view when it is another one: just so, or in the middle. */
  activeRow: number;
  isCentred?: boolean;
  children: (row: number, place: { top: number; height: number }) => ReactNode;
}

/** A long list of which only the rows in view are drawn, with pictures of pages. */
export function PictureList(props: PictureListProps) {
  const { pictures, rows, rowCount, rowHeight, activeRow, isCentred = false, children } = props;
  const list = useRef<HTMLDivElement>(null);
  const { first, end, updateRows } = useRowsInView(list, rowHeight);
  const last = Math.min(end, rowCount);
  const shown = useMemo(() => ({ first, last, rows }), [first, last, rows]);
  usePinnedPages(list, pictures, shown);
  useEffect(() => {
    if (list.current) showRow(list.current, { row: activeRow, rowHeight, isCentred });
  }, [activeRow, rowHeight, isCentred]);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the rows.
    <div ref={list} className="navigation-list" onScroll={updateRows} onKeyDown={stepByArrow}>
      <div style={{ position: "relative", height: rowCount * rowHeight }}>
        {Array.from({ length: Math.max(0, last - first) }, (_, index) => {
          const row = first + index;
          return children(row, { top: row * rowHeight, height: rowHeight });
        })}
      </div>
    </div>
  );
}

/** Tab leads to the active row, and the arrow keys from there to the others. */
function stepByArrow(event: KeyboardEvent): void {
  const { activeElement } = document;
  const next = {
    ArrowDown: activeElement?.nextElementSibling,
    ArrowUp: activeElement?.previousElementSibling,
  }[event.key];
  if (!(next instanceof HTMLElement)) return;
  event.preventDefault();
  next.focus();
}

type Row = Pick<PictureListProps, "rowHeight" | "isCentred"> & { row: number };

/** Leaves the list as it is when all of the row can be seen. */
function showRow(list: HTMLElement, { row, rowHeight, isCentred }: Row): void {
  const { scrollTop, clientHeight } = list;
  const top = row * rowHeight;
  const lowest = top + rowHeight - clientHeight;
  if (top >= scrollTop && lowest <= scrollTop) return;
  const nearest = top < scrollTop ? top : lowest;
  list.scrollTo({ top: isCentred ? (top + lowest) / 2 : nearest, behavior: "smooth" });
}
