/*
 * Draws the outline, drag surface and corner handles of the selected picture. One hook supplies
 * the frame, which runs ahead of the painted picture during a resize, and the other the point of a
 * drag; every element here is placed from these two. The mouse presses go back to the hooks, which
 * report the outcome through the props.
 */
import "./ImageSelectionOverlay.css";
import { createPortal } from "react-dom";
import type { Corner } from "../geometry/imageDimensions";
import { type ImageDraggingProps, useImageDragging } from "./useImageDragging";
import { type ImageResizingProps, useImageResizing } from "./useImageResizing";

const BORDER_WIDTH = 2;
/**
 * Taken off both coordinates of a corner, which centres the handle there as long as the stylesheet
 * makes it twice this wide.
 */
const HANDLE_HALF = 5;
/** Pixels between the picture and its size below it. */
const LABEL_DISTANCE = 12;
/**
 * The letters are used directly: "w" picks the left edge, "n" the top one, and the whole name
 * forms the cursor, as in `nw-resize`. For a picture at x 100 that is 200 wide, the "se" handle
 * starts at 300 - 5 = 295.
 */
const CORNERS: readonly Corner[] = ["nw", "ne", "se", "sw"];

interface ImageSelectionOverlayProps extends ImageResizingProps, ImageDraggingProps {
  isFocused: boolean;
}

/** The frame around the selected picture: its corners resize it, and all of it can be dragged. */
export function ImageSelectionOverlay(props: ImageSelectionOverlayProps) {
  // Both hooks must run before the early return below, since React needs the same hooks in every
  // render.
  const { frame, isResizing, startResizing } = useImageResizing(props);
  const { dragPoint, startDragging } = useImageDragging(props);
  if (!frame || !props.isFocused) return null;

  const { x, y, width, height } = frame;
  // The frame is measured as at a zoom of 1. The outline of a drag is put into the body at window
  // coordinates, so its size has to be multiplied by the zoom here.
  const { zoom } = props;
  // Grown on all sides to surround the picture: 100 × 50 at (10, 20) gives 104 × 54 at (8, 18).
  const outline = {
    left: x - BORDER_WIDTH,
    top: y - BORDER_WIDTH,
    width: width + 2 * BORDER_WIDTH,
    height: height + 2 * BORDER_WIDTH,
  };
  return (
    <div className="image-selection-overlay">
      <div className="image-selection-overlay__outline" style={outline} />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the mouse alone can point at it. */}
      <div
        className="image-selection-overlay__body"
        style={{ left: x, top: y, width, height, cursor: dragPoint ? "grabbing" : "grab" }}
        onMouseDown={startDragging}
      />
      {CORNERS.map((corner) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: the mouse alone can point at it.
        <div
          key={corner}
          className="image-selection-overlay__handle"
          data-handle={corner}
          style={{
            left: (corner.includes("w") ? x : x + width) - HANDLE_HALF,
            top: (corner.includes("n") ? y : y + height) - HANDLE_HALF,
            cursor: `${corner}-resize`,
          }}
          onMouseDown={(event) => startResizing(corner, event)}
        />
      ))}
      {isResizing && (
        <div
          className="image-selection-overlay__size"
          style={{ left: x + width / 2, top: y + height + LABEL_DISTANCE }}
        >
          {`${Math.round(width)} × ${Math.round(height)}`}
        </div>
      )}
      {dragPoint &&
        createPortal(
          <div
            className="image-drag-outline"
            style={{
              left: dragPoint.x,
              top: dragPoint.y,
              width: width * zoom,
              height: height * zoom,
            }}
          />,
          document.body,
        )}
    </div>
  );
}
