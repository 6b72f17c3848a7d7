import type { Mark, Node } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";
import type { Transform } from "prosemirror-transform";
import { markAttrs } from "../../schema/base/markAttrs";
import { changeRange, inlineStretches } from "../../state/changes/textRanges";

// A comment belongs to the text that carries its mark. Text has one such mark at most.

/** In the marks of text for which a comment is still being written. */
export const PENDING_COMMENT_ID = -1;

/** Text that had a comment keeps it in mind: ids are whole numbers, and this one is beside its own. */
const pendingOver = (commentId: number) => commentId + 0.5;

/** The comment that a marked text belongs to until another one is written for it. */
export const ownerOf = (markedId: number) => Math.floor(markedId);

export const isPending = (id: number) => id === PENDING_COMMENT_ID || !Number.isInteger(id);

/** What a change of anchors makes of an id: another one, or null for no comment. */
type ChangeId = (commentId: number) => number | null;

/** As if the comment had never been begun. */
export const dropPending: ChangeId = (id) => (id === PENDING_COMMENT_ID ? null : ownerOf(id));

/** Covers the selected text with pending marks. */
export function markPending({
  tr,
  selection,
  schema,
}: Pick<EditorState, "tr" | "selection" | "schema">): Transaction {
  const { comment } = schema.marks;
  if (!comment) return tr;
  for (const { $from, $to } of selection.ranges) {
    changeRange(tr, $from.pos, $to.pos, (part, start, end) => {
      for (const { node, from, to } of inlineStretches(part.doc, start, end)) {
        const old = comment.isInSet(node.marks);
        const commentId = old
          ? pendingOver(markAttrs<"comment">(old).commentId)
          : PENDING_COMMENT_ID;
        part.addMark(from, to, comment.create({ commentId }));
      }
    });
  }
  return tr;
}

/**
 * Gives the marked text to the comment that was written for it. An older comment that would have no
 * text left keeps its last letter: without any, nobody would find it again.
 */
export function submitPending(tr: Transaction, newId: number): Transaction {
  const kept = new Set<number>();
  const covered = new Map<number, { from: number; to: number; oldMark: Mark }>();
  tr.doc.descendants((node, pos) => {
    const mark = findComment(node);
    if (!mark) return;
    const { commentId } = markAttrs<"comment">(mark);
    if (!isPending(commentId)) kept.add(commentId);
    else if (commentId !== PENDING_COMMENT_ID) {
      const to = pos + node.nodeSize;
      const from = to - lengthOfLastLetter(node.text);
      const oldMark = mark.type.create({ commentId: ownerOf(commentId) });
      if (from > pos) covered.set(ownerOf(commentId), { from, to, oldMark });
    }
  });
  changeAnchors(tr, (id) => (isPending(id) ? newId : id));
  for (const [commentId, { from, to, oldMark }] of covered) {
    if (!kept.has(commentId)) tr.addMark(from, to, oldMark);
  }
  return tr;
}

const letters = new Intl.Segmenter();

const lengthOfLastLetter = (text = " ") => [...letters.segment(text)].at(-1)?.segment.length ?? 1;

const findComment = ({ marks }: Node) => marks.find(({ type }) => type.name === "comment");

/** Walks through the whole text. */
export function changeAnchors<Change extends Transform>(tr: Change, changeId: ChangeId): Change {
  const anchors = findAnchors(tr.doc, changeId);
  const [first, last] = [anchors[0], anchors.at(-1)];
  if (!first || !last) return tr;
  changeRange(tr, first.from, last.to, (part) => {
    for (const { from, to, mark, newId } of findAnchors(part.doc, changeId)) {
      if (newId === null) part.removeMark(from, to, mark);
      else part.addMark(from, to, mark.type.create({ commentId: newId }));
    }
  });
  return tr;
}

/** Those that get another id, in the order of the text. */
function findAnchors(doc: Node, changeId: ChangeId) {
  const anchors: { from: number; to: number; mark: Mark; newId: number | null }[] = [];
  doc.descendants((node, pos) => {
    const mark = findComment(node);
    if (!mark) return;
    const { commentId } = markAttrs<"comment">(mark);
    const newId = changeId(commentId);
    if (newId !== commentId) anchors.push({ from: pos, to: pos + node.nodeSize, mark, newId });
  });
  return anchors;
}
