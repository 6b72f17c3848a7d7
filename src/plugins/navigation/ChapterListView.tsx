import { memo, useEffect, useMemo, useRef, useState } from "react";
import type { HeadingEntry } from "../../editor/schema/paragraphs/headings";
import { type Chapter, findActiveChapter, listChapters } from "./listChapters";
import type { PagePictures } from "./PagePictures";
import { createPageFinder } from "./pageFinder";
import { StackedPagesVisual } from "./StackedPagesVisual";
import { usePinnedPages } from "./usePinnedPages";

interface ChapterListViewProps {
  headings: readonly HeadingEntry[];
  pictures: PagePictures;
  currentPage: number;
  totalPages: number;
  onNavigate: (pageNumber: number) => void;
}

/** The chapters with their first pages. */
export const ChapterListView = memo(function ChapterListView(props: ChapterListViewProps) {
  const { headings, pictures, currentPage, totalPages, onNavigate } = props;
  const chapters = useChapters(headings, pictures, totalPages);
  const active = findActiveChapter(chapters, currentPage);
  const list = useRef<HTMLDivElement>(null);
  usePinnedPages(list, pictures, chapters);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list follows the author only.
  useEffect(() => {
    const entry = list.current?.querySelector("[aria-current='true']");
    entry?.scrollIntoView({ block: "nearest", behavior: "smooth" });
  }, [active?.title, active?.startPage]);

  if (chapters.length === 0) {
    return (
      <div className="navigation-empty">
        <p>No chapters found</p>
        <p>Add Heading 1 paragraphs to define chapters.</p>
      </div>
    );
  }
  return (
    <div ref={list} className="navigation-list">
      {chapters.map((chapter, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: two can have one title, and all move.
          key={index}
          type="button"
          className="navigation-entry navigation-chapter"
          title={`${chapter.title} (Pages ${chapter.startPage}-${chapter.endPage})`}
          aria-current={chapter === active}
          data-picture-of={chapter.startPage}
          onClick={() => onNavigate(chapter.startPage)}
        >
          <StackedPagesVisual chapter={chapter} pictures={pictures} />
          <span>
            <b>{chapter.title}</b>
            <small>{describePages(chapter)}</small>
          </span>
        </button>
      ))}
    </div>
  );
});

const describePages = ({ startPage, endPage, pageCount }: Chapter) =>
  pageCount === 1 ? `Page ${startPage}` : `Pages ${startPage}–${endPage}`;

/** They can begin on other pages although no heading has changed. */
function useChapters(
  headings: readonly HeadingEntry[],
  pictures: PagePictures,
  totalPages: number,
): readonly Chapter[] {
  const [paintings, setPaintings] = useState(0);
  useEffect(() => pictures.subscribe(() => setPaintings((count) => count + 1)), [pictures]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a painting moves the headings.
  return useMemo(
    () => listChapters(headings, totalPages, createPageFinder(pictures.container)),
    [headings, pictures, totalPages, paintings],
  );
}
