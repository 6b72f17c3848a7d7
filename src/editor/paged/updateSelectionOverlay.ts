import type { EditorState, Selection } from "prosemirror-state";
import { locateSelection } from "./locateSelection";
import { markSelectedCells } from "./markSelectedCells";
import type { PagedView } from "./PagedView";

/** Draws what is selected in `state` over the pages, which show that very state. */
export function updateSelectionOverlay(view: PagedView, { selection }: EditorState): void {
  drawSelection(view, selection);
  view.props.onSelectionChange?.(selection.from, selection.to);
}

export function handleSelectionChange(view: PagedView, state: EditorState): void {
  if (view.syncCoordinator.isSafeToRender()) updateSelectionOverlay(view, state);
  view.previousCaretPos = state.selection.from;
}

function drawSelection(view: PagedView, selection: Selection): void {
  const { pagesContainer, isImageInteracting } = view;
  if (!pagesContainer || !view.pipeline.layout) return;
  // All boxes are read before anything is drawn: after that, each would cost a new layout.
  const located = locateSelection(view, pagesContainer, selection);
  const held = isImageInteracting ? view.getOverlays().selectedImageInfo : null;
  markSelectedCells(pagesContainer, selection);
  view.updateOverlays({ ...located, selectedImageInfo: located.selectedImageInfo ?? held });
}

/**
 * Pages far from the view are painted as the author scrolls to them. Then they show their part of the
 * selection. Gives back the function that ends it.
 */
export function followPainting(view: PagedView): () => void {
  const { pagesContainer } = view;
  const observer = new MutationObserver((changes) => {
    const isPagePainted = changes.some(
      ({ target, addedNodes }) => target.parentNode === pagesContainer && addedNodes.length > 0,
    );
    if (isPagePainted && view.state && view.syncCoordinator.isSafeToRender()) {
      drawSelection(view, view.state.selection);
    }
  });
  if (pagesContainer) observer.observe(pagesContainer, { childList: true, subtree: true });
  return () => observer.disconnect();
}
