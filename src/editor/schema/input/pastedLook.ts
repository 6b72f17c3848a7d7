import { type Mark, Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { mapNodes } from "../base/mapNodes";
import { paragraphAttrs } from "../base/nodeAttrs";
import { cursorParagraphAttrs } from "../base/selectedParagraphs";
import { mapMarks } from "../marks/mapMarks";
import { marksOfStyle, restyleMarks } from "../marks/styleMarks";
import { followingAttrs } from "../paragraphs/followingAttrs";
import { continuedAttrs } from "../paragraphs/nextParagraph";

/**
 * Lets text from elsewhere look like the paragraph into which it is pasted, or like what is written behind that:
 * a chapter pasted at its title is no title.
 */
export function withLookOfPlace(slice: Slice, { state }: EditorView): Slice {
  const place = cursorParagraphAttrs(state);
  // What was copied here knows what its style gives it, unless there are no styles.
  if (!place?._styleFormatting) return slice;
  const restyle = (text: Slice, after: readonly Mark[]) =>
    mapMarks(text, ({ marks }) => restyleMarks(marks, { before: [], after }));
  // The text at the place may have another font than its style.
  const here = marksOfStyle(state, place.styleId).filter(({ type }) => !/^font/.test(type.name));
  // Only from elsewhere do words come without a paragraph.
  if (slice.content.firstChild?.isInline) return restyle(slice, here);

  const following = followingAttrs(state);
  const behind = following && marksOfStyle(state, following.styleId ?? null);
  let isFirst = true;
  return mapNodes(slice, (node) => {
    if (!node.isTextblock) return node;
    const isHere = isFirst || !behind;
    isFirst = false;
    const attrs = paragraphAttrs(node);
    if (attrs._styleFormatting || attrs.styleId) return node;
    const look = isHere ? continuedAttrs(place, attrs, null) : following;
    const text = restyle(new Slice(node.content, 0, 0), isHere ? here : behind);
    return node.type.create({ ...attrs, ...look }, text.content);
  });
}
