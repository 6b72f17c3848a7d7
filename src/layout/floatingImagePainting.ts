/*
 * Picks out of a paragraph the pictures that text flows beside, works out where each stands in the
 * content area, and paints them into one layer. Extraction filters the runs and gets the
 * coordinates from `getX` and `getY`; the layer takes the finished list and writes the numbers as
 * CSS pixels. Painting therefore needs neither the paragraph nor the column width.
 */
import type { ImageAxisPosition } from "../editor/schema/nodeAttrs";
import { emuToPixels } from "../model/units";
import { isFloatingImageRun } from "./floatingZones";
import type { ImageFlowRun, ParagraphBlock } from "./flowBlock";
import { applyPmPositions, createPaintedElement } from "./paintedPage";
import { renderPicture } from "./runPainting";

/** A picture beside the text, in pixels from the top left corner of the page's content area. */
export interface PageFloatingImage {
  run: ImageFlowRun;
  x: number;
  y: number;
}

/** `fragmentY` is where the paragraph starts in the content area. */
export const extractFloatingImagesFromParagraph = (
  block: ParagraphBlock,
  fragmentY: number,
  contentWidth: number,
): PageFloatingImage[] =>
  block.runs
    .filter((run) => run.kind === "image")
    .filter(isFloatingImageRun)
    .map((run) => ({ run, x: getX(run, contentWidth), y: getY(run, fragmentY) }));

/**
 * A stored horizontal position wins over `cssFloat`, which otherwise serves as the alignment. In a
 * column of 600, a picture of 200 starts at 400 for right and at 200 for center.
 */
function getX({ position, cssFloat, width }: ImageFlowRun, contentWidth: number): number {
  const horizontal: ImageAxisPosition = position?.horizontal ?? { align: cssFloat };
  if (horizontal.align === "right") return contentWidth - width;
  if (horizontal.align === "center") return (contentWidth - width) / 2;
  return horizontal.align ? 0 : emuToPixels(horizontal.posOffset);
}

function getY({ position }: ImageFlowRun, fragmentY: number): number {
  const { relativeTo, align, posOffset } = position?.vertical ?? {};
  const offset = align ? 0 : emuToPixels(posOffset);
  if (relativeTo === "paragraph") return fragmentY + offset;
  // When not relative to the paragraph, only the top alignment or a plain offset counts from the
  // top of the content area; with another alignment, or no position, the picture starts level with
  // its paragraph.
  const isOnPage = align === "top" || (!align && posOffset !== undefined);
  return isOnPage ? offset : fragmentY;
}

/** Above the text, which the pictures alone keep from the mouse. */
export function renderFloatingImagesLayer(
  images: readonly PageFloatingImage[],
  document: Document,
): HTMLDivElement {
  const layer = createPaintedElement(document, "div", "layout-floating-images-layer", {
    position: "absolute",
    inset: "0",
    pointerEvents: "none",
    zIndex: "10",
  });
  for (const { run, x, y } of images) {
    const container = createPaintedElement(document, "div", "layout-page-floating-image", {
      position: "absolute",
      pointerEvents: "auto",
      top: `${y}px`,
      left: `${x}px`,
    });
    applyPmPositions(container, run.pmStart, run.pmEnd);
    container.append(renderPicture(run, document));
    layer.append(container);
  }
  return layer;
}
