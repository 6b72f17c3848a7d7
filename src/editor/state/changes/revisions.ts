import type { Node } from "prosemirror-model";
import type { MarkChange } from "../../../model/paragraph";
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

/**
 * The author's change beside `pos` that an edit there continues; the one before it comes first. Words in a new
 * paragraph belong to its end.
 */
export function findAdjacentRevision(
  doc: Node,
  pos: number,
  kind: "insertion" | "deletion",
  author: string,
): RevisionAttrs | undefined {
  const { nodeBefore, nodeAfter, parent } = doc.resolve(pos);
  const marks = [nodeBefore, nodeAfter].flatMap((node) => (node?.isText ? node.marks : []));
  const beside = marks
    .filter(({ type }) => type.name === kind)
    .map(markAttrs<"insertion" | "deletion">);
  const end: MarkChange | null | undefined = parent.attrs.markChange;
  if (parent.content.size === 0 && end?.type === kind) {
    const { id: revisionId, author, date = null } = end.info;
    beside.push({ revisionId, author, date });
  }
  return beside.find((attrs) => attrs.author === author);
}
