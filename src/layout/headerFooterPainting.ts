import { emuToPixels } from "../model/units";
import type { ImageFlowRun } from "./flowBlock";
import { createPaintedElement, type HeaderFooterContent, type RenderContext } from "./paintedPage";
import { renderWholeParagraph } from "./paragraphPainting";
import { renderPicture } from "./runPainting";

/** Pixels, for a page that does not say how wide its content is. */
const DEFAULT_CONTENT_WIDTH = 600;

/** The paragraphs one below the other, and over them the pictures that have a place of their own. */
export function renderHeaderFooterContent(
  { blocks, measures }: HeaderFooterContent,
  context: RenderContext,
  { document = globalThis.document }: { document?: Document } = {},
): HTMLDivElement {
  const { contentWidth = DEFAULT_CONTENT_WIDTH } = context;
  const container = createPaintedElement(document, "div", "", { position: "relative" });
  const pictures: HTMLImageElement[] = [];
  let top = 0;
  for (const [index, block] of blocks.entries()) {
    const measure = measures[index];
    if (measure?.kind !== "paragraph") continue;
    // The paragraph was measured without its placed pictures.
    const runs = block.runs.filter((run) => run.kind !== "image" || !run.position);
    const text = { ...block, runs };
    container.append(renderWholeParagraph(text, measure, contentWidth, context, document));
    for (const run of block.runs) {
      if (run.kind === "image" && run.position) pictures.push(renderPlaced(run, top, document));
    }
    top += measure.totalHeight;
  }
  container.append(...pictures);
  return container;
}

/** `paragraphTop` is where the picture's paragraph starts in the header or footer. */
function renderPlaced(
  run: ImageFlowRun,
  paragraphTop: number,
  document: Document,
): HTMLImageElement {
  const image = renderPicture(run, document);
  const { horizontal, vertical } = run.position ?? {};
  const { style } = image;
  style.position = "absolute";

  if (horizontal?.align === "right") {
    style.right = "0";
  } else if (horizontal?.align === "center") {
    style.left = "50%";
    style.transform = "translateX(-50%)";
  } else if (horizontal) {
    style.left = `${emuToPixels(horizontal.posOffset)}px`;
  }
  if (vertical?.align === "bottom") {
    style.bottom = "0";
  } else if (vertical?.align === "center") {
    style.top = "50%";
    style.transform += " translateY(-50%)";
  } else {
    style.top = `${paragraphTop + emuToPixels(vertical?.posOffset)}px`;
  }
  return image;
}
