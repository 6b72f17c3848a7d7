import type { Chapter } from "./listChapters";
import type { PagePictures } from "./PagePictures";
import { PageThumbnailRenderer } from "./PageThumbnailRenderer";

/** A page of another shape takes less. */
const STACK_THUMB_BOX = { width: 82, height: 106 };
const MAX_BACK_PAGES = 3;
/** How far a page lies behind the one before it. */
const STEP_PX = 3;

interface StackedPagesVisualProps {
  chapter: Chapter;
  pictures: PagePictures;
}

/** The first page of a chapter, on up to three more. */
export function StackedPagesVisual({ chapter, pictures }: StackedPagesVisualProps) {
  const backPages = Math.min(chapter.pageCount - 1, MAX_BACK_PAGES);
  const offsets = Array.from({ length: backPages }, (_, index) => (backPages - index) * STEP_PX);
  const size = pictures.fitPage(chapter.startPage, STACK_THUMB_BOX);
  const { width, height } = size;
  const depth = backPages * STEP_PX;
  return (
    // As wide as the deepest, so that the titles beside them stand in one line.
    <div
      className="page-stack"
      style={{ width: width + MAX_BACK_PAGES * STEP_PX, height: height + depth }}
    >
      {offsets.map((offset) => (
        <i key={offset} style={{ width, height, translate: `${offset}px ${offset}px` }} />
      ))}
      <PageThumbnailRenderer pictures={pictures} pageNumber={chapter.startPage} size={size} />
    </div>
  );
}
