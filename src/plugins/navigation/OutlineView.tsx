/*
 * Draws one numbered thumbnail button for a page, in rows that PictureList lays out. The current
 * page is marked and is the one entry that the Tab key can reach. While there are no pages, a
 * short text stands in for the list.
 */
import { memo } from "react";
import type { PagePictures } from "./PagePictures";
import { PageThumbnailRenderer } from "./PageThumbnailRenderer";
import { PictureList } from "./PictureList";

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

/**
 * Each thumbnail is fitted by itself: a page of 600 by 400 pixels is scaled by the smaller of
 * 131/600 and 169/400, about 0.218, and becomes 131 by 87. The row keeps its height.
 */
function PageList({ pictures, currentPage, totalPages, onNavigate }: OutlineViewProps) {
  return (
    <PictureList
      pictures={pictures}
      rows={totalPages}
      rowCount={totalPages}
      rowHeight={ROW_HEIGHT}
      activeRow={currentPage - 1}
      isCentred
    >
      {(row, place) => {
        // Rows count from 0, pages from 1.
        const pageNumber = row + 1;
        return (
          <button
            key={pageNumber}
            type="button"
            className="navigation-entry navigation-page"
            title={`Page ${pageNumber}`}
            aria-label={`Page ${pageNumber}`}
            aria-current={pageNumber === currentPage}
            tabIndex={pageNumber === currentPage ? 0 : -1}
            data-picture-of={pageNumber}
            style={place}
            onClick={() => onNavigate(pageNumber)}
          >
            <PageThumbnailRenderer
              pictures={pictures}
              pageNumber={pageNumber}
              size={pictures.fitPage(pageNumber, THUMBNAIL_BOX)}
            />
            <span>{pageNumber}</span>
          </button>
        );
      }}
    </PictureList>
  );
}
