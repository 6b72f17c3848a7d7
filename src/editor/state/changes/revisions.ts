import type { Node } from "prosemirror-model";
import { markAttrs, type RevisionAttrs } from "../../schema/base/markAttrs";

let nextRevisionId = Date.now();

/** Of a tracked change or a comment: a reply names either of them by its id alone. */
export const takeRevisionId = () => nextRevisionId++;

/** A tracked change that begins now. */
export const makeMarkAttrs = (author: string): RevisionAttrs => ({
  revisionId: takeRevisionId(),
  author,
  date: new Date().toISOString(),
});

/** The author's change beside `pos` that an edit there continues; the one before it comes first. */
export function findAdjacentRevision(
  doc: Node,
  pos: number,
  kind: "insertion" | "deletion",
  author: string,
): RevisionAttrs | undefined {
  const { nodeBefore, nodeAfter } = doc.resolve(pos);
  const marks = [nodeBefore, nodeAfter].flatMap((node) => (node?.isText ? node.marks : []));
  return marks
    .filter(({ type }) => type.name === kind)
    .map(markAttrs<"insertion" | "deletion">)
    .find((attrs) => attrs.author === author);
}
