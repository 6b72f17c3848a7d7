import type { ImageFlowRun } from "../flow/flowBlock";
import { getOffset, type TextCorner } from "../flow/objectPlace";
import { isPlacedPicture, withoutPlacedPictures } from "../flow/placedPictures";
import type { RenderContext } from "../flow/renderContext";
import type { HeaderFooterContent } from "../measure/headerFooterContent";
import { stackBlocks } from "../measure/stackBlocks";
import { createPaintedElement } from "./paintedPage";
import { paintParts } from "./paintParts";
import { renderPicture } from "./runPainting";
import { createStack } from "./tablePainting";

/** Pixels, for a page that does not say how wide its content is. */
const DEFAULT_CONTENT_WIDTH = 600;

/**
 * The blocks one below the other, and over them the pictures that have a place of their own. `corner`
 * is where the header or footer begins on the page.
 */
export function renderHeaderFooterContent(
  { blocks, measures, height }: HeaderFooterContent,
  context: RenderContext,
  {
    document = globalThis.document,
    corner = { left: 0, top: 0 },
  }: { document?: Document; corner?: TextCorner } = {},
): HTMLDivElement {
  const { contentWidth = DEFAULT_CONTENT_WIDTH } = context;
  const container = createPaintedElement(document, "div", "", {
    position: "relative",
    height: `${height}px`,
  });
  const { tops } = stackBlocks(blocks, measures);
  const pictures = blocks.flatMap((block, index) =>
    (block.kind === "paragraph" ? block.runs.filter(isPlacedPicture) : []).map((run) =>
      renderPlaced(run, tops[index] ?? 0, corner, document),
    ),
  );
  const stack = { blocks: blocks.map(withoutPlacedPictures), measures, tops, contentWidth };
  paintParts(container, createStack(stack, context, document));
  container.append(...pictures);
  return container;
}

/** `paragraphTop` is where the picture's paragraph starts in the header or footer. */
function renderPlaced(
  run: ImageFlowRun,
  paragraphTop: number,
  corner: TextCorner,
  document: Document,
): HTMLImageElement {
  const image = renderPicture(run, document);
  const { horizontal, vertical } = run.position ?? {};
  const { x, y } = getOffset(run, corner);
  const { style } = image;
  style.position = "absolute";

  if (horizontal?.align === "right") {
    style.right = "0";
  } else if (horizontal?.align === "center") {
    style.left = "50%";
    style.transform = "translateX(-50%)";
  } else if (horizontal) {
    style.left = `${x}px`;
  }
  if (vertical?.align === "bottom") {
    style.bottom = "0";
  } else if (vertical?.align === "center") {
    style.top = "50%";
    style.transform += " translateY(-50%)";
  } else {
    style.top = `${vertical?.relativeTo === "page" ? y : paragraphTop + y}px`;
  }
  return image;
}
