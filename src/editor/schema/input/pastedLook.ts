import type { Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { cursorParagraphAttrs } from "../base/selectedParagraphs";
import { mapParagraphs } from "../paragraphs/mapParagraphs";
import { continuedAttrs } from "../paragraphs/nextParagraph";

/** Lets paragraphs from elsewhere look like the one into which they are pasted. */
export function withLookOfPlace(slice: Slice, { state }: EditorView): Slice {
  const place = cursorParagraphAttrs(state);
  // What was copied here knows what its style gives it, unless there are no styles.
  if (!place?._styleFormatting) return slice;
  return mapParagraphs(slice, (attrs) =>
    attrs._styleFormatting || attrs.styleId ? null : continuedAttrs(place, attrs, null),
  );
}
