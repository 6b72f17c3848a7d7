import type { PagedView } from "./PagedView";

/** Gives the picture at `pos` a new size in pixels, and selects it. */
export function handleImageResize(
  { editing }: PagedView,
  pos: number,
  width: number,
  height: number,
): void {
  const state = editing?.getState();
  if (state?.doc.nodeAt(pos)?.type.name !== "image") return;
  editing?.dispatch(
    state.tr.setNodeAttribute(pos, "width", width).setNodeAttribute(pos, "height", height),
  );
  editing?.setNodeSelection(pos);
}
