/*
 * Paints a picture block as a box with an `img` inside. The fragment gives the box its size, the
 * block gives the picture its source and look, and both have a say in the layer. Left and top are
 * not among the styles set here.
 */
import { showPicture } from "../../model/showPicture";
import type { ImageBlock } from "../flow/flowBlock";
import type { ImageFragment } from "../paginate/documentLayout";
import {
  applyFragmentAttributes,
  createPaintedElement,
  IMAGE_CLASS_NAMES,
  setAttributes,
} from "./paintedPage";

/** A picture that is a block of its own. */
export function renderImageFragment(
  fragment: ImageFragment,
  block: ImageBlock,
  { document = globalThis.document }: { document?: Document } = {},
): HTMLDivElement {
  const { image: imageClass, imageAnchored } = IMAGE_CLASS_NAMES;
  const { width, height, isAnchored, zIndex } = fragment;
  const className = isAnchored ? `${imageClass} ${imageAnchored}` : imageClass;
  const element = createPaintedElement(document, "div", className, {
    position: "absolute",
    width: `${width}px`,
    height: `${height}px`,
    overflow: "hidden",
  });
  // A picture behind the text gets -1 whatever the fragment's `zIndex` is; with neither, the style
  // stays unset.
  const layer = block.anchor?.behindDoc ? -1 : zIndex;
  if (layer !== undefined) element.style.zIndex = String(layer);
  applyFragmentAttributes(element, fragment);

  // With `border-box` a border lies within the 100%, so the box does not clip it; `contain` keeps
  // the picture's proportions.
  const image = createPaintedElement(document, "img", "", {
    width: "100%",
    height: "100%",
    objectFit: "contain",
    display: "block",
    transform: block.transform ?? "",
    border: block.border ?? "",
    boxSizing: "border-box",
  });
  setAttributes(image, { alt: block.alt ?? "" });
  showPicture(image, block.src);
  // Turns off the browser's own dragging of images.
  image.draggable = false;
  element.append(image);
  return element;
}
