/*
 * Subscribes to the overlay state of the paged view and passes it to the three layers: selection
 * or caret, typing effects, and picture frame. What the mouse does to the picture travels the
 * other way, through callbacks that change the document and mark the view as busy meanwhile.
 */
import { useEffect, useSyncExternalStore } from "react";
import { handleImageDragMove } from "../input/moveImage";
import { handleImageResize } from "../input/resizeImage";
import type { PagedView } from "../pipeline/PagedView";
import { followPainting } from "../pipeline/updateSelectionOverlay";
import { CursorEffects } from "./CursorEffects";
import { ImageSelectionOverlay } from "./ImageSelectionOverlay";
import { SelectionOverlay } from "./SelectionOverlay";

/** What is drawn over the pages at the caret. It alone is rendered again when the caret moves. */
export function PageLayers({ paged }: { paged: PagedView }) {
  // React compares the snapshots by identity, so `getOverlays` has to return the same object until
  // something changes. Both functions are passed without their object and must not depend on
  // `this`.
  const overlays = useSyncExternalStore(paged.subscribe, paged.getOverlays);
  const { selectionRects, caretPosition, isFocused, selectedImageInfo } = overlays;
  const { readOnly = false, caretShape, cursorEffectsConfig = null } = paged.props;
  // What `followPainting` returns serves as the cleanup, run on unmount or before another view is
  // followed.
  useEffect(() => followPainting(paged), [paged]);
  const startImageInteraction = () => {
    paged.isImageInteracting = true;
  };
  // Resizing and dragging both call this after they have reported their result, so the flag is
  // still set while the document is being changed.
  const endImageInteraction = () => {
    paged.isImageInteracting = false;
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
        pagesContainer={paged.pagesContainer}
      />
      <ImageSelectionOverlay
        selectedImageInfo={selectedImageInfo}
        zoom={paged.zoom}
        isFocused={isFocused}
        onResizeStart={startImageInteraction}
        onResize={(pos, width, height) => handleImageResize(paged, pos, width, height)}
        onResizeEnd={endImageInteraction}
        onDragStart={startImageInteraction}
        onDragMove={(pos, x, y) => handleImageDragMove(paged, pos, x, y)}
        onDragEnd={endImageInteraction}
      />
    </>
  );
}
