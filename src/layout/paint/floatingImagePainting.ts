import { isPlacedImageRun } from "../flow/floatingZones";
import type { ImageFlowRun, ParagraphBlock } from "../flow/flowBlock";
import { showPiece } from "../flow/movePositions";
import { placePicture, type TextBox } from "../flow/objectPlace";
import { applyPmPositions, createPaintedElement, setAttributes } from "./paintedPage";
import { type PagePart, paintParts } from "./paintParts";
import { renderPicture } from "./runPainting";

/** A picture with a place of its own, in pixels from the top left corner of the page's content area. */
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
  text?: TextBox,
): PageFloatingImage[] =>
  block.runs
    .filter((run) => run.kind === "image")
    .filter(isPlacedImageRun)
    .map((run) => {
      const { x, y, isOnPage } = placePicture(run, contentWidth, text);
      return { run, x, y: isOnPage ? y : fragmentY + y };
    });

/** A layer below the text for the pictures behind it, and one above it for the others. */
export function listFloatingLayers(
  images: readonly PageFloatingImage[],
  document: Document,
): PagePart[] {
  const isBehind = ({ run }: PageFloatingImage) => run.wrapType === "behind";
  const behind = images.filter(isBehind);
  const others = images.filter((image) => !isBehind(image));
  return [
    ...(behind.length > 0 ? [createLayer(behind, "layout-behind-text", "-1", document)] : []),
    ...(others.length > 0 ? [createLayer(others, "", "10", document)] : []),
  ];
}

/** Only the pictures themselves keep the mouse from the text. */
function createLayer(
  images: readonly PageFloatingImage[],
  className: string,
  zIndex: string,
  document: Document,
): PagePart {
  const classNames = `layout-floating-images-layer ${className}`.trim();
  return {
    source: [classNames],
    paint: () =>
      createPaintedElement(document, "div", classNames, {
        position: "absolute",
        inset: "0",
        pointerEvents: "none",
        zIndex,
      }),
    update: (layer) =>
      paintParts(
        layer,
        images.map((image) => createPicture(image, document)),
      ),
  };
}

function createPicture({ run, x, y }: PageFloatingImage, document: Document): PagePart {
  const { src, width, height, alt, transform, border, changeRevisionId, isDeletion } = run;
  const change = [changeRevisionId, isDeletion];
  return {
    source: [src, width, height, alt, transform, border, ...change, x, y],
    paint() {
      const container = createPaintedElement(document, "div", "layout-page-floating-image", {
        position: "absolute",
        pointerEvents: "auto",
        top: `${y}px`,
        left: `${x}px`,
      });
      setAttributes(container, { "data-revision-id": changeRevisionId });
      applyPmPositions(container, run.pmStart, run.pmEnd);
      container.append(renderPicture(run, document));
      return container;
    },
    update: (container) => showPiece(container, run),
  };
}
