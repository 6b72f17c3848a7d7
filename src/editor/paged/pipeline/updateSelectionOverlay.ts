import type { EditorState, Selection } from "prosemirror-state";
import { locateSelection } from "./locateSelection";
import { markSelectedCells } from "./markSelectedCells";
import type { PagedView } from "./PagedView";

/** Draws what is selected in `state` over the pages, which show that very state. */
export function updateSelectionOverlay(paged: PagedView, { selection }: EditorState): void {
  drawSelection(paged, selection);
  paged.props.onSelectionChange?.(selection.from, selection.to);
}

export function handleSelectionChange(paged: PagedView, state: EditorState): void {
  if (paged.syncCoordinator.isSafeToRender()) updateSelectionOverlay(paged, state);
  paged.previousCaretPos = state.selection.from;
}

function drawSelection(paged: PagedView, selection: Selection): void {
  const { pagesContainer, isImageInteracting } = paged;
  if (!pagesContainer || !paged.pipeline.layout) return;
  // All boxes are read before anything is drawn: after that, each would cost a new layout.
  const located = locateSelection(paged, pagesContainer, selection);
  const held = isImageInteracting ? paged.getOverlays().selectedImageInfo : null;
  markSelectedCells(pagesContainer, selection);
  paged.updateOverlays({ ...located, selectedImageInfo: located.selectedImageInfo ?? held });
}

/**
 * Pages far from the view are painted as the author scrolls to them. Then they show their part of the
 * selection. Gives back the function that ends it.
 */
export function followPainting(paged: PagedView): () => void {
  const { pagesContainer } = paged;
  const observer = new MutationObserver((changes) => {
    const isPagePainted = changes.some(
      ({ target, addedNodes }) => target.parentNode === pagesContainer && addedNodes.length > 0,
    );
    if (isPagePainted && paged.state && paged.syncCoordinator.isSafeToRender()) {
      drawSelection(paged, paged.state.selection);
    }
  });
  if (pagesContainer) observer.observe(pagesContainer, { childList: true, subtree: true });
  return () => observer.disconnect();
}
