import { isOnItsSide } from "../../../layout/flow/turnedPicture";
import { imageAttrs } from "../../schema/base/nodeAttrs";
import { setNodeAttrs } from "../../schema/tables/tableCommand";
import type { PagedView } from "../pipeline/PagedView";

/** Lets the picture at `pos` take a room of so many pixels, and selects it. */
export function handleImageResize(
  { editing }: PagedView,
  pos: number,
  width: number,
  height: number,
): void {
  const state = editing?.getState();
  const image = state?.doc.nodeAt(pos);
  if (!editing || !state || image?.type.name !== "image") return;
  const before = imageAttrs(image);
  const size = isOnItsSide(before.transform) ? { width: height, height: width } : { width, height };
  // A mere click on a corner leaves the document as it is.
  if (
    size.width !== Math.round(before.width ?? 0) ||
    size.height !== Math.round(before.height ?? 0)
  ) {
    const { tr } = state;
    setNodeAttrs(tr, pos, size);
    editing.dispatch(tr);
  }
  editing.setNodeSelection(pos);
}
