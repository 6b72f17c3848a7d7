import { splitBlock } from "prosemirror-commands";
import type { EditorState, Transaction } from "prosemirror-state";
import { amendCommand } from "../base/amendCommand";
import { paragraphAttrs } from "../base/nodeAttrs";
import { startingMarks } from "../marks/startingMarks";
import { followingAttrs } from "./followingAttrs";
import { continuedAttrs } from "./nextParagraph";
import { paragraphDepth, settleHalves } from "./splitParagraph";

/**
 * Enter: the new paragraph continues the style and font of the text, but no borders. Behind a text
 * whose style names another one to follow it, it has that.
 */
export const splitBlockClearBorders = amendCommand(splitBlock, startParagraph);

function startParagraph(tr: Transaction, before: EditorState): Transaction {
  const { $from } = tr.selection;
  const depth = paragraphDepth($from);
  const between = depth > 0 ? $from.before(depth) : 0;
  const source = tr.doc.resolve(between).nodeBefore;
  if (!source) return tr;

  const following = followingAttrs(before);
  if (following) {
    settleHalves(tr, between, following);
    return tr;
  }
  const marks = startingMarks(before);
  const own = paragraphAttrs($from.node(depth));
  const attrs = continuedAttrs(paragraphAttrs(source), own, marks);
  settleHalves(tr, between, { ...attrs, borders: null });
  return tr.setStoredMarks(marks);
}
