/*
 * Turns scrolling and caret moves into a page number that counts from 1. The hook listens anew
 * whenever the container or the view is another one. The listeners only ask for a look, and the
 * look in the next frame decides: a caret that has moved and is found on a page wins, otherwise
 * what can be seen of the pages does.
 */
import type { EditorView } from "prosemirror-view";
import { useEffect, useState } from "react";
import type { PagesContainer } from "../../../layout/paint/renderPages";
import { getPageIndex } from "../../paged/geometry/coordinates";
import { findCaretRun } from "../../paged/geometry/findCaretRun";
import { findNearestPage } from "../../paged/geometry/findNearestPage";
import { findScrollContainer, getVisibleRange } from "../../paged/pipeline/revealLine";

/** The number of the page to which the author has scrolled or brought the caret last. */
export function useCurrentPage(
  container: PagesContainer | undefined,
  view: EditorView | null | undefined,
): number {
  const [currentPage, setCurrentPage] = useState(1);
  useEffect(
    () => (container && view ? followAuthor(container, view, setCurrentPage) : undefined),
    [container, view],
  );
  return currentPage;
}

function followAuthor(
  container: PagesContainer,
  view: EditorView,
  onChange: (pageNumber: number) => void,
): () => void {
  let current = 1;
  // The caret's first place doesn't count as a move, so the first look goes by the view.
  let lastPos = view.state.selection.from;
  let frame = 0;
  const look = () => {
    frame = 0;
    const { from } = view.state.selection;
    const run = from === lastPos ? null : findCaretRun(container, from, true);
    current = run ? getPageIndex(run) + 1 : findPageInView(container, current);
    lastPos = from;
    onChange(current);
  };
  const lookSoon = () => {
    // `look` sets this back to 0 before it does anything else, so many events in one frame share
    // one look.
    if (frame === 0) frame = requestAnimationFrame(look);
  };
  const handleScroll = ({ target }: Event) => {
    // An element's scroll events don't bubble, hence the capturing listener on the window. Those
    // from inside the pages or beside them are left out here.
    if (target instanceof Node && target.contains(container)) lookSoon();
  };
  lookSoon();
  const listeners = new AbortController();
  const { signal } = listeners;
  window.addEventListener("scroll", handleScroll, { signal, capture: true, passive: true });
  document.addEventListener("selectionchange", lookSoon, { signal });
  return () => {
    listeners.abort();
    cancelAnimationFrame(frame);
  };
}

/** Still the `current` one as long as half of it, or of the view, can be seen; then that in the middle. */
function findPageInView(container: PagesContainer, current: number): number {
  const scroller = findScrollContainer(container);
  if (!scroller) return current;
  const { top, bottom } = getVisibleRange(scroller);
  const page = container.children[current - 1]?.getBoundingClientRect();
  const seen = page ? Math.min(page.bottom, bottom) - Math.max(page.top, top) : 0;
  // With a view of 800 pixels and a page of 1100, the page stays current while at least 400 pixels
  // of it are seen.
  if (page && seen >= Math.min(page.height, bottom - top) / 2) return current;
  return findNearestPage(container, (top + bottom) / 2) + 1;
}
