/*
 * Makes blocks and runs out of the picture and object nodes of the editing document. Both forms of
 * a picture share `convertPicture`, which settles source, size and border; each then adds its own
 * data on wrapping and placement. An object is always shown as a drawn frame with its name. Sizes
 * pass through `constrainImageToPage` last, so that none is higher than a given page content
 * height.
 */
import type { Node } from "prosemirror-model";
import { type ImageAttrs, imageAttrs, objectAttrs } from "../../editor/schema/base/nodeAttrs";
import { nextBlockId } from "./blockIds";
import type { ImageBlock, ImageFlowRun } from "./flowBlock";
import { canBeShown, drawPictureFrame } from "./pictureFrame";
import { isOnItsSide } from "./turnedPicture";

/** Pixels, for a picture that does not say. */
export const DEFAULT_IMAGE_SIZE = 100;

export function convertImage(node: Node, startPos: number, pageContentHeight?: number): ImageBlock {
  const attrs = imageAttrs(node);
  const block: ImageBlock = {
    kind: "image",
    id: nextBlockId(),
    ...convertPicture(attrs, pageContentHeight),
    pmStart: startPos,
    pmEnd: startPos + node.nodeSize,
  };
  // Only pictures behind or in front of the text get an anchor; their left and top distances serve
  // as its offsets.
  if (attrs.wrapType === "behind" || attrs.wrapType === "inFront") {
    block.anchor = { isAnchored: true, behindDoc: attrs.wrapType === "behind" };
    if (attrs.distLeft !== null) block.anchor.offsetH = attrs.distLeft;
    if (attrs.distTop !== null) block.anchor.offsetV = attrs.distTop;
  }
  return block;
}

export function convertImageRun(
  node: Node,
  startPos: number,
  pageContentHeight?: number,
): ImageFlowRun {
  const attrs = imageAttrs(node);
  const run: ImageFlowRun = {
    kind: "image",
    ...convertPicture(attrs, pageContentHeight),
    wrapType: attrs.wrapType,
    displayMode: attrs.displayMode,
    pmStart: startPos,
    pmEnd: startPos + node.nodeSize,
  };
  if (attrs.cssFloat) run.cssFloat = attrs.cssFloat;
  if (attrs.position) run.position = attrs.position;
  for (const side of ["distTop", "distBottom", "distLeft", "distRight"] as const) {
    // Null means not stated, whereas a distance of 0 is kept.
    const distance = attrs[side];
    if (distance !== null) run[side] = distance;
  }
  return run;
}

export function convertObjectRun(
  node: Node,
  pmStart: number,
  pageContentHeight?: number,
): ImageFlowRun {
  const { name, width, height } = objectAttrs(node);
  return {
    kind: "image",
    src: drawPictureFrame(name, width, height),
    ...constrainImageToPage(width, height, pageContentHeight),
    alt: name,
    pmStart,
    pmEnd: pmStart + node.nodeSize,
  };
}

function convertPicture(attrs: ImageAttrs, pageContentHeight: number | undefined) {
  const { src, alt, title, transform, borderWidth, borderStyle, borderColor } = attrs;
  // Zero counts as missing here and gives the default size.
  const width = attrs.width || DEFAULT_IMAGE_SIZE;
  const height = attrs.height || DEFAULT_IMAGE_SIZE;
  // A picture on its side takes a room with the sides swapped: 300 by 200 needs 200 by 300. A
  // frame drawn in its place keeps the unturned size, since `transform` goes along with it.
  const room = isOnItsSide(transform) ? ([height, width] as const) : ([width, height] as const);
  return {
    src: canBeShown(src) ? src : drawPictureFrame(alt || title || "Picture", width, height),
    ...constrainImageToPage(...room, pageContentHeight),
    ...(alt && { alt }),
    ...(transform && { transform }),
    ...(borderWidth && {
      border: `${borderWidth}px ${borderStyle ?? "solid"} ${borderColor ?? "#000000"}`,
    }),
  };
}

/** Shrinks a picture that is higher than the page. One that is too wide keeps its width. */
export function constrainImageToPage(width: number, height: number, pageContentHeight?: number) {
  if (!pageContentHeight || height <= pageContentHeight) return { width, height };
  // The width shrinks in proportion: 800 by 1000 on a page of 500 becomes 400 by 500.
  return { width: Math.round((width * pageContentHeight) / height), height: pageContentHeight };
}
