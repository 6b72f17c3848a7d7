import { Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { paragraphAttrs } from "../base/nodeAttrs";
import { renewedMarker } from "../paragraphs/listItems";
import { HAD_ONCE } from "../paragraphs/splitParagraph";

/**
 * Text behind the caret joins the last paragraph that is pasted in part, and still looks as before then. So does
 * an empty one: the copied text only went up to the next paragraph.
 */
export function withEndOfPlace(slice: Slice, { state }: EditorView): Slice {
  const { content, openStart, openEnd } = slice;
  const { parent, parentOffset } = state.selection.$to;
  const last = content.lastChild;
  const isPart = content.childCount > 1 && openEnd > 0 && last?.type.name === "paragraph";
  if (!isPart || parent.type !== last.type) return slice;
  if (last.childCount > 0 && parentOffset === parent.content.size) return slice;
  const attrs = { ...parent.attrs, ...renewedMarker(paragraphAttrs(parent)), ...HAD_ONCE };
  const end = last.type.create(attrs, last.content);
  return new Slice(content.replaceChild(content.childCount - 1, end), openStart, openEnd);
}
