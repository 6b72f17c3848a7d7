import { splitBlock } from "prosemirror-commands";
import type { Node, ResolvedPos } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";
import { amendCommand } from "../base/amendCommand";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { startingMarks } from "../marks/startingMarks";
import { followingAttrs } from "./followingAttrs";
import { indentsOfStyle } from "./listItems";
import { continuedAttrs } from "./nextParagraph";
import { mendHalves, paragraphDepth } from "./splitParagraph";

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
    mendHalves(tr, between, following);
    return tr;
  }
  const marks = startingMarks(before);
  const own = paragraphAttrs($from.node(depth));
  const attrs = continuedAttrs(paragraphAttrs(source), own, marks);
  const resumed = isPicture(source) && indentBefore(tr.doc.resolve(between - source.nodeSize));
  mendHalves(tr, between, { ...attrs, ...resumed, borders: null });
  return tr.setStoredMarks(marks);
}

const isPicture = ({ children }: Node) =>
  children.length > 0 && children.every(({ type }) => type.name === "image");

/** Behind a picture, which has no indent, the text goes on with that of the text before it. */
function indentBefore({ nodeBefore, nodeAfter }: ResolvedPos): Partial<ParagraphAttrs> {
  if (!nodeAfter) return {};
  const picture = paragraphAttrs(nodeAfter);
  const isText = nodeBefore?.type.name === "paragraph" && !isPicture(nodeBefore);
  const text = isText ? paragraphAttrs(nodeBefore) : null;
  const { indentFirstLine, hangingIndent } =
    text?.styleId === picture.styleId ? text : indentsOfStyle(picture);
  return { indentFirstLine, hangingIndent };
}
