import type { ImageAxisPosition } from "../../editor/schema/base/nodeAttrs";
import { getOffset, isPlacedImageRun, type TextCorner } from "../flow/floatingZones";
import type { ImageFlowRun, ParagraphBlock } from "../flow/flowBlock";
import { showPiece } from "../flow/movePositions";
import { applyPmPositions, createPaintedElement } from "./paintedPage";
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
  corner: TextCorner = { left: 0, top: 0 },
): PageFloatingImage[] =>
  block.runs
    .filter((run) => run.kind === "image")
    .filter(isPlacedImageRun)
    .map((run) => {
      const { x, y } = getOffset(run, corner);
      return { run, x: getX(run, contentWidth, x), y: getY(run, fragmentY, y) };
    });

function getX(
  { position, cssFloat, width }: ImageFlowRun,
  contentWidth: number,
  offset: number,
): number {
  const horizontal: ImageAxisPosition = position?.horizontal ?? { align: cssFloat };
  if (horizontal.align === "right") return contentWidth - width;
  if (horizontal.align === "center") return (contentWidth - width) / 2;
  return horizontal.align ? 0 : offset;
}

function getY({ position }: ImageFlowRun, fragmentY: number, y: number): number {
  const { relativeTo, align, posOffset } = position?.vertical ?? {};
  const offset = align ? 0 : y;
  if (relativeTo === "paragraph") return fragmentY + offset;
  const isOnPage = align === "top" || (!align && posOffset !== undefined);
  return isOnPage ? offset : fragmentY;
}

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
  const { src, width, height, alt, transform, border } = run;
  return {
    source: [src, width, height, alt, transform, border, x, y],
    paint() {
      const container = createPaintedElement(document, "div", "layout-page-floating-image", {
        position: "absolute",
        pointerEvents: "auto",
        top: `${y}px`,
        left: `${x}px`,
      });
      applyPmPositions(container, run.pmStart, run.pmEnd);
      container.append(renderPicture(run, document));
      return container;
    },
    update: (container) => showPiece(container, run),
  };
}
