import { createRuler } from "./coordinates";

/** The selected picture on its painted page, measured like `CaretPosition`. */
export interface ImageSelectionInfo {
  element: Element;
  /** The position of the picture's node. */
  pmPos: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

const IMAGES = [
  ".layout-run-image",
  ".layout-block-image",
  ".layout-image",
  ".layout-page-floating-image",
].join();

/** `element` is the picture or what the page paints around it. */
export function buildImageSelectionInfo(
  element: Element,
  pmPos: number,
  pagesContainer: HTMLElement,
): ImageSelectionInfo {
  const image = element.matches("img") ? element : (element.querySelector("img") ?? element);
  const { x, y, width, height } = createRuler(pagesContainer)(image.getBoundingClientRect());
  return {
    element: image,
    pmPos,
    x,
    y,
    width: Math.round(width),
    height: Math.round(height),
  };
}

/** The element with the position of the picture that a mouse event hit. Null in headers and notes, which have none. */
export function findImageElement(target: Element): Element | null {
  const element = target.matches("img:not(.layout-run-image)") ? target.parentElement : target;
  return element?.matches(IMAGES) && element.hasAttribute("data-pm-start") ? element : null;
}
