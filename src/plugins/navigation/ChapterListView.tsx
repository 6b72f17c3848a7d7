/*
 * Lists the chapters as rows, each with a stack of pages, a title and its range of pages. The
 * chapters are worked out from the headings and from where these stand in the painted pages, so
 * they are renewed after a painting as well. PictureList places the rows and calls back for each
 * one it draws. A click passes on the chapter's first page together with the position of its
 * heading, since a chapter may begin in the middle of a page.
 */
import { memo, useEffect, useMemo, useState } from "react";
import type { HeadingEntry } from "../../editor/schema/paragraphs/headings";
import { type Chapter, findActiveChapter, listChapters } from "./listChapters";
import type { PagePictures } from "./PagePictures";
import { PictureList } from "./PictureList";
import { createPageFinder } from "./pageFinder";
import { StackedPagesVisual } from "./StackedPagesVisual";

/** The highest stack of pages, and the space around it. */
const ROW_HEIGHT = 135;

interface ChapterListViewProps {
  headings: readonly HeadingEntry[];
  pictures: PagePictures;
  currentPage: number;
  totalPages: number;
  onNavigate: (pageNumber: number, pos: number) => void;
}

/** The chapters with their first pages. */
export const ChapterListView = memo(function ChapterListView(props: ChapterListViewProps) {
  const { headings, pictures, currentPage, totalPages, onNavigate } = props;
  const chapters = useChapters(headings, pictures, totalPages);
  // This has to be one of the objects in the list, not a copy: the row is found with indexOf and
  // the mark is set by comparing identity. Without an active chapter the list is given row 0.
  const active = findActiveChapter(chapters, currentPage);
  if (chapters.length === 0) {
    return (
      <div className="navigation-empty">
        <p>No chapters found</p>
        <p>Add Heading 1 paragraphs to define chapters.</p>
      </div>
    );
  }
  return (
    <PictureList
      pictures={pictures}
      rows={chapters}
      rowCount={chapters.length}
      rowHeight={ROW_HEIGHT}
      activeRow={active ? chapters.indexOf(active) : 0}
    >
      {(row, place) => {
        // A row beyond the end of the list draws nothing.
        const chapter = chapters[row];
        if (!chapter) return null;
        return (
          <button
            key={row}
            type="button"
            className="navigation-entry navigation-chapter"
            aria-label={`${chapter.title}, ${describePages(chapter)}`}
            title={`${chapter.title} (Pages ${chapter.startPage}-${chapter.endPage})`}
            aria-current={chapter === active}
            tabIndex={chapter === active ? 0 : -1}
            data-picture-of={chapter.startPage}
            style={place}
            onClick={() => onNavigate(chapter.startPage, chapter.pmPos)}
          >
            <StackedPagesVisual chapter={chapter} pictures={pictures} />
            <span>
              <span className="navigation-chapter__title">
                <b>{chapter.title}</b>
              </span>
              <small>{describePages(chapter)}</small>
            </span>
          </button>
        );
      }}
    </PictureList>
  );
});

/**
 * A chapter from page 26 to 30 reads "Pages 26–30", one that has a single page just "Page 26".
 */
const describePages = ({ startPage, endPage, pageCount }: Chapter) =>
  pageCount === 1 ? `Page ${startPage}` : `Pages ${startPage}–${endPage}`;

/** They can begin on other pages although no heading has changed. */
function useChapters(
  headings: readonly HeadingEntry[],
  pictures: PagePictures,
  totalPages: number,
): readonly Chapter[] {
  // The number itself is never shown. Counting up makes the memo below run again, which the
  // headings and the page count alone would not do when a heading merely moves to another page.
  const [paintings, setPaintings] = useState(0);
  // Subscribing gives back the function that ends it, which the effect uses as its cleanup.
  useEffect(() => pictures.subscribe(() => setPaintings((count) => count + 1)), [pictures]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a painting moves the headings.
  return useMemo(
    () => listChapters(headings, totalPages, createPageFinder(pictures.container)),
    [headings, pictures, totalPages, paintings],
  );
}
