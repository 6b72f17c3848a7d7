/*
 * Tracks the current page from three sources, scrolling, clicks and the caret, which all write to
 * one state, so the latest wins. The page count is read from the container's children and follows
 * them as they come and go. Each effect hands back its own clean-up, so another container or view
 * starts afresh.
 */
import type { EditorView } from "prosemirror-view";
import { useEffect, useState } from "react";
import { findNearestPage } from "../../editor/paged/geometry/findNearestPage";
import type { PagesContainer } from "../../layout/paint/renderPages";
import { findScroller } from "../overlays/boxes/findScroller";
import { getPageForPosition } from "./pageFinder";

/** The number of the page that the author has scrolled to, clicked or brought the caret to last. */
export function useCurrentPage(
  container: PagesContainer | undefined,
  editorView: EditorView | undefined,
) {
  const [currentPage, setCurrentPage] = useState(1);
  const [totalPages, setTotalPages] = useState(0);
  useEffect(() => {
    if (!container) return;
    const countPages = () => setTotalPages(container.childElementCount);
    countPages();
    const observer = new MutationObserver(countPages);
    // Without subtree, painting inside a page does not trigger a count; only added or removed
    // pages do.
    observer.observe(container, { childList: true });
    return () => observer.disconnect();
  }, [container]);
  useEffect(
    () => (container ? followScrolling(container, setCurrentPage) : undefined),
    [container],
  );
  useEffect(
    () =>
      container && editorView ? followCaret(container, editorView, setCurrentPage) : undefined,
    [container, editorView],
  );
  return { currentPage, totalPages };
}

type ShowPage = (pageNumber: number) => void;

/** Also follows clicks. */
function followScrolling(container: PagesContainer, showPage: ShowPage): () => void {
  let frame = 0;
  const showMiddle = () => {
    frame = 0;
    const { top, bottom } = findScroller(container).getBoundingClientRect();
    // The middle of the part of the scroller inside the window: from -50 to 900 in a window 800
    // high gives (0 + 800) / 2 = 400.
    const middle = (Math.max(0, top) + Math.min(innerHeight, bottom)) / 2;
    if (container.childElementCount > 0) showPage(findNearestPage(container, middle) + 1);
  };
  const handleScroll = ({ target }: Event) => {
    // Other lists scroll too; only an element around the pages, or the document itself, counts. A
    // frame already asked for serves all further events.
    if (frame === 0 && target instanceof Node && target.contains(container)) {
      frame = requestAnimationFrame(showMiddle);
    }
  };
  const handleClick = ({ target }: MouseEvent) => {
    const page = target instanceof Element && target.closest("[data-page-number]");
    if (page) showPage(Number(page.getAttribute("data-page-number")));
  };
  showMiddle();
  const listeners = new AbortController();
  const { signal } = listeners;
  // Scroll events of elements do not bubble, so the window hears them only while capturing.
  addEventListener("scroll", handleScroll, { signal, capture: true, passive: true });
  container.addEventListener("click", handleClick, { signal });
  return () => {
    listeners.abort();
    cancelAnimationFrame(frame);
  };
}

function followCaret(container: PagesContainer, view: EditorView, showPage: ShowPage): () => void {
  let frame = 0;
  // The caret's place at the start is no move, so the page found by scrolling stands until the
  // caret goes elsewhere.
  let lastPos = view.state.selection.from;
  const showCaret = () => {
    frame = 0;
    const { from } = view.state.selection;
    // The browser reports selection changes anywhere in the document; an unmoved start of the
    // editor's selection must not pull the page back after scrolling.
    if (from === lastPos) return;
    lastPos = from;
    const page = getPageForPosition(container, from);
    if (page) showPage(page);
  };
  const handleChange = () => {
    if (frame === 0) frame = requestAnimationFrame(showCaret);
  };
  document.addEventListener("selectionchange", handleChange);
  return () => {
    document.removeEventListener("selectionchange", handleChange);
    cancelAnimationFrame(frame);
  };
}
