import { memo, useEffect, useMemo, useRef } from "react";
import { useRowsInView } from "../../ui/useRowsInView";
import type { PagePictures } from "./PagePictures";
import { PageThumbnailRenderer } from "./PageThumbnailRenderer";
import { usePinnedPages } from "./usePinnedPages";

/** A page of another shape takes less. */
const THUMBNAIL_BOX = { width: 131, height: 169 };
/** With the page's number below it. */
const ROW_HEIGHT = THUMBNAIL_BOX.height + 28;

interface OutlineViewProps {
  pictures: PagePictures;
  currentPage: number;
  totalPages: number;
  onNavigate: (pageNumber: number) => void;
}

/** The pages, one below the other. */
export const OutlineView = memo(function OutlineView(props: OutlineViewProps) {
  return props.totalPages ? <PageList {...props} /> : <p className="navigation-empty">No pages</p>;
});

function PageList({ pictures, currentPage, totalPages, onNavigate }: OutlineViewProps) {
  const list = useRef<HTMLDivElement>(null);
  const { first, end, updateRows } = useRowsInView(list, ROW_HEIGHT);
  const pageNumbers = useMemo(() => {
    const count = Math.max(0, Math.min(end, totalPages) - first);
    return Array.from({ length: count }, (_, index) => first + index + 1);
  }, [first, end, totalPages]);
  usePinnedPages(list, pictures, pageNumbers);
  useEffect(() => {
    if (list.current) showRow(list.current, currentPage);
  }, [currentPage]);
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
}

/** Leaves the list as it is when all of the row can be seen. */
function showRow(list: HTMLElement, pageNumber: number): void {
  const { scrollTop, clientHeight } = list;
  const top = (pageNumber - 1) * ROW_HEIGHT;
  if (top >= scrollTop && top + ROW_HEIGHT <= scrollTop + clientHeight) return;
  list.scrollTo({ top: top - clientHeight / 2 + ROW_HEIGHT / 2, behavior: "smooth" });
}
