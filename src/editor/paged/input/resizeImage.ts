import { imageAttrs } from "../../schema/base/nodeAttrs";
import { setNodeAttrs } from "../../schema/tables/tableCommand";
import type { PagedView } from "../pipeline/PagedView";

/** Gives the picture at `pos` a new size in pixels, and selects it. */
export function handleImageResize(
  { editing }: PagedView,
  pos: number,
  width: number,
  height: number,
): void {
  const state = editing?.getState();
  const image = state?.doc.nodeAt(pos);
  if (!editing || !state || image?.type.name !== "image") return;
  const { width: widthBefore, height: heightBefore } = imageAttrs(image);
  // A mere click on a corner leaves the document as it is.
  if (width !== Math.round(widthBefore ?? 0) || height !== Math.round(heightBefore ?? 0)) {
    const { tr } = state;
    setNodeAttrs(tr, pos, { width, height });
    editing.dispatch(tr);
  }
  editing.setNodeSelection(pos);
}
