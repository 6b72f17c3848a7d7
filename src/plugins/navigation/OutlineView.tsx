import { memo, type RefObject, useCallback, useEffect, useMemo, useRef, useState } from "react";
import type { PagePictures } from "./PagePictures";
import { PageThumbnailRenderer } from "./PageThumbnailRenderer";
import { usePinnedPages } from "./usePinnedPages";

/** A page of another shape takes less. */
const THUMBNAIL_BOX = { width: 131, height: 169 };
/** With the page's number below it. */
const ROW_HEIGHT = THUMBNAIL_BOX.height + 28;
/** So many rows are there above and below those in view. */
const ROW_BUFFER = 5;

interface OutlineViewProps {
  pictures: PagePictures;
  currentPage: number;
  totalPages: number;
  onNavigate: (pageNumber: number) => void;
}

/** The pages, one below the other. */
export const OutlineView = memo(function OutlineView(props: OutlineViewProps) {
  const { pictures, currentPage, totalPages, onNavigate } = props;
  const list = useRef<HTMLDivElement>(null);
  const { pageNumbers, updateRows } = useRowsInView(list, totalPages);
  usePinnedPages(list, pictures, pageNumbers);
  useEffect(() => {
    if (list.current) showRow(list.current, currentPage);
  }, [currentPage]);
  if (totalPages === 0) return <p className="navigation-empty">No pages</p>;
  return (
    <div ref={list} className="navigation-list" onScroll={updateRows}>
      <div style={{ position: "relative", height: totalPages * ROW_HEIGHT }}>
        {pageNumbers.map((pageNumber) => (
          <button
            key={pageNumber}
            type="button"
            className="navigation-entry navigation-page"
            title={`Page ${pageNumber}`}
            aria-label={`Page ${pageNumber}`}
            aria-current={pageNumber === currentPage}
            data-picture-of={pageNumber}
            style={{ top: (pageNumber - 1) * ROW_HEIGHT, height: ROW_HEIGHT }}
            onClick={() => onNavigate(pageNumber)}
          >
            <PageThumbnailRenderer
              pictures={pictures}
              pageNumber={pageNumber}
              size={pictures.fitPage(pageNumber, THUMBNAIL_BOX)}
            />
            <span>{pageNumber}</span>
          </button>
        ))}
      </div>
    </div>
  );
});

function useRowsInView(list: RefObject<HTMLElement | null>, totalPages: number) {
  const [{ first, last }, setRows] = useState({ first: 1, last: 20 });
  const updateRows = useCallback(() => {
    const { scrollTop = 0, clientHeight = 0 } = list.current ?? {};
    const first = Math.max(1, Math.floor(scrollTop / ROW_HEIGHT) - ROW_BUFFER);
    const last = Math.ceil((scrollTop + clientHeight) / ROW_HEIGHT) + ROW_BUFFER;
    setRows((rows) => (rows.first === first && rows.last === last ? rows : { first, last }));
  }, [list]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: without pages there is no list.
  useEffect(() => {
    if (!list.current) return;
    const sizes = new ResizeObserver(updateRows);
    sizes.observe(list.current);
    return () => sizes.disconnect();
  }, [list, updateRows, totalPages === 0]);
  const pageNumbers = useMemo(() => {
    const count = Math.max(0, Math.min(last, totalPages) - first + 1);
    return Array.from({ length: count }, (_, index) => first + index);
  }, [first, last, totalPages]);
  return { pageNumbers, updateRows };
}

/** Leaves the list as it is when all of the row can be seen. */
function showRow(list: HTMLElement, pageNumber: number): void {
  const { scrollTop, clientHeight } = list;
  const top = (pageNumber - 1) * ROW_HEIGHT;
  if (top >= scrollTop && top + ROW_HEIGHT <= scrollTop + clientHeight) return;
  list.scrollTo({ top: top - clientHeight / 2 + ROW_HEIGHT / 2, behavior: "smooth" });
}
