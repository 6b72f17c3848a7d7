/*
 * Draws the selection, the caret with its effects and the frame of a selected picture from one
 * snapshot of the view's overlays. Resizing and dragging go back to the view through the two image
 * handlers, with a flag on the view set in between.
 */
import { useEffect, useSyncExternalStore } from "react";
import { CursorEffects } from "./CursorEffects";
import { ImageSelectionOverlay } from "./ImageSelectionOverlay";
import { handleImageDragMove } from "./moveImage";
import type { PagedView } from "./PagedView";
import { handleImageResize } from "./resizeImage";
import { SelectionOverlay } from "./SelectionOverlay";
import { followPainting } from "./updateSelectionOverlay";

/** What is drawn over the pages at the caret. It alone is rendered again when the caret moves. */
export function PageLayers({ view }: { view: PagedView }) {
  // React compares snapshots by identity, so `getOverlays` must return the same object until
  // something has changed, or rendering would not end. Both methods are passed without their
  // object.
  const overlays = useSyncExternalStore(view.subscribe, view.getOverlays);
  const { selectionRects, caretPosition, isFocused, selectedImageInfo } = overlays;
  const { readOnly = false, caretShape, cursorEffectsConfig = null } = view.props;
  // What followPainting returns is the clean-up, run when the view changes or the component goes.
  useEffect(() => followPainting(view), [view]);
  // A plain field of the view, not state: setting it renders nothing here.
  const startImageInteraction = () => {
    view.isImageInteracting = true;
  };
  const endImageInteraction = () => {
    view.isImageInteracting = false;
  };
  return (
    <>
      <SelectionOverlay
        selectionRects={selectionRects}
        caretPosition={caretPosition}
        isFocused={isFocused}
        readOnly={readOnly}
        caretShape={caretShape}
      />
      <CursorEffects
        config={cursorEffectsConfig}
        caretPosition={caretPosition}
        editSeq={overlays.editSeq}
        insertedRange={overlays.insertedRange}
        pagesContainer={view.pagesContainer}
      />
      <ImageSelectionOverlay
        selectedImageInfo={selectedImageInfo}
        zoom={view.zoom}
        isFocused={isFocused}
        onResizeStart={startImageInteraction}
        onResize={(pos, width, height) => handleImageResize(view, pos, width, height)}
        onResizeEnd={endImageInteraction}
        onDragStart={startImageInteraction}
        onDragMove={(pos, x, y) => handleImageDragMove(view, pos, x, y)}
        onDragEnd={endImageInteraction}
      />
    </>
  );
}
