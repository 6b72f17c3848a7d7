import type { Node } from "prosemirror-model";
import { remember } from "../../../model/remember";
import { markAttrs } from "../../schema/base/markAttrs";
import { isPending } from "./anchors";

/** What the author is writing beside the pages. */
export interface UnsentComment {
  comment?: {
    text: string;
    /** What it is about; null when the author has deleted that. */
    place: CommentedPlace | null;
  };
  /** `answered` names the comment or tracked change, since ids are not the same after a save. */
  reply?: { text: string; answered: string };
}

interface CommentedPlace extends Range {
  /** Those of its first paragraph. */
  words: string;
}

interface Range {
  from: number;
  to: number;
}

/** Keeps it while the book is closed. */
export interface UnsentComments {
  find(): Promise<UnsentComment | null>;
  /** Null when all was sent or given up. */
  keep(comment: UnsentComment | null): void;
}

/** Of the words for which a comment is being written. */
export function findPendingPlace(doc: Node): CommentedPlace | null {
  const ranges: Range[] = [];
  doc.forEach((block, pos) => {
    for (const { from, to } of pendingIn(block)) ranges.push({ from: pos + from, to: pos + to });
  });
  const [first, last] = [ranges[0], ranges.at(-1)];
  if (!first || !last) return null;
  const { from } = first;
  const end = Math.min(last.to, doc.resolve(from).end());
  return { from, to: last.to, words: doc.textBetween(from, end, "", LEAF) };
}

/** Counted from the start of the block. */
const pendingIn = remember((block: Node): readonly Range[] => {
  const ranges: Range[] = [];
  block.descendants((node, pos) => {
    const mark = node.marks.find(({ type }) => type.name === "comment");
    if (!mark || !isPending(markAttrs<"comment">(mark).commentId)) return;
    const from = pos + 1; // behind the start of the block
    ranges.push({ from, to: from + node.nodeSize });
  });
  return ranges;
});

/** Where the same words stand now, as near to the old place as possible; null when they are gone. */
export function findWordsAgain(doc: Node, { from, to, words }: CommentedPlace): Range | null {
  const starts: number[] = [];
  doc.descendants((node, pos) => {
    if (!node.isTextblock) return true;
    const text = node.textBetween(0, node.content.size, "", LEAF);
    for (let at = text.indexOf(words); at >= 0; at = text.indexOf(words, at + 1)) {
      starts.push(pos + 1 + at);
    }
    return false;
  });
  const [start] = starts.sort((a, b) => Math.abs(a - from) - Math.abs(b - from));
  if (start === undefined) return null;
  return { from: start, to: Math.min(start + to - from, doc.content.size) };
}

/** Stands for a picture or the like, which is as long as one letter. */
const LEAF = "\ufffc";
