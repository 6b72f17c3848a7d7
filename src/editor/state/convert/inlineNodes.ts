import type { Node } from "prosemirror-model";
import { commonEnds } from "../../../model/commonStretches";
import { markAttrs } from "../../schema/base/markAttrs";
import { noteMarkOf } from "../../schema/marks/noteNumbers";
import { schema } from "../../schema/schema";

/**
 * The inline nodes of a paragraph. Text that came to stand in the node of a note's number, beside
 * that number, is a node of its own.
 */
export function inlineNodesOf({ children }: Node): readonly Node[] {
  if (!children.some(noteMarkOf)) return children;
  return joinNumbers(children).flatMap((node) => {
    const note = noteMarkOf(node);
    const { text } = node;
    if (!note || !text) return node;
    const { id } = markAttrs<"footnoteRef">(note);
    const { start, end } = commonEnds(text, id);
    const extra = text.slice(start, text.length - end);
    if (!extra) return node;
    const nodes = [schema.text(id, node.marks), schema.text(extra, note.removeFromSet(node.marks))];
    return start > 0 ? nodes : nodes.reverse();
  });
}

/** A number of which only some digits were formatted stands in several nodes. */
function joinNumbers(nodes: readonly Node[]): Node[] {
  const joined: Node[] = [];
  for (const node of nodes) {
    const last = joined.at(-1);
    if (last?.isText && node.isText && noteMarkOf(last)?.isInSet(node.marks)) {
      joined[joined.length - 1] = schema.text(`${last.text}${node.text}`, last.marks);
    } else joined.push(node);
  }
  return joined;
}

/** Whether the node is text that the author wrote, not the number of a note. */
export const isWriting = (node: Node) => node.isText && !noteMarkOf(node);

/** The comment on a node or, as no range can begin inside a content control, on text in it. */
export function commentIdOf(node: Node): number | undefined {
  const mark = schema.marks.comment.isInSet(node.marks);
  if (mark) return markAttrs<"comment">(mark).commentId;
  return node.children.map(commentIdOf).find((id) => id !== undefined);
}
