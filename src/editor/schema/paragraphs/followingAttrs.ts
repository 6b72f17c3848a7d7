import type { EditorState } from "prosemirror-state";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { attrsBehindStyle } from "../base/paragraphStyles";
import { paragraphDepth } from "./splitParagraph";

/** The look of the paragraph that Enter makes behind a title, for instance; null where it goes on. */
export function followingAttrs(state: EditorState): Partial<ParagraphAttrs> | null {
  const { $from, $to } = state.selection;
  const depth = paragraphDepth($from);
  if (depth === 0 || $to.pos !== $to.end(paragraphDepth($to))) return null;
  return attrsBehindStyle(state, paragraphAttrs($from.node(depth)).styleId);
}
