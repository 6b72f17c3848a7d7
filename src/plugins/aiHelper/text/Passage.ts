import type { Node } from "prosemirror-model";
import type { TextRange } from "../../overlays/text/textChange";

/** A stretch of the document as it is read by people. */
export interface Passage {
  /** One line break between two paragraphs, and one for each thing that is no text. */
  text: string;
  /** The document position of each character of `text`. */
  positions: readonly number[];
}

export function readPassage(doc: Node, range: TextRange): Passage {
  let text = "";
  const positions: number[] = [];
  readPieces(doc, range, (piece, pos) => {
    text += piece;
    for (let index = 0; index < piece.length; index++) positions.push(pos + index);
  });
  return { text, positions };
}

export function readText(doc: Node, range: TextRange): string {
  let text = "";
  readPieces(doc, range, (piece) => {
    text += piece;
  });
  return text;
}

/** The numbers of notes are left out, and what is deleted as a tracked change. */
function readPieces(
  doc: Node,
  { from, to }: TextRange,
  add: (piece: string, pos: number) => void,
): void {
  let isFirst = true;
  doc.nodesBetween(from, to, (node, pos) => {
    if (node.isTextblock) {
      if (!isFirst) add("\n", pos);
      isFirst = false;
    } else if (node.isText) {
      const start = Math.max(from, pos);
      if (isReadable(node)) add(node.text?.slice(start - pos, to - pos) ?? "", start);
    } else if (node.isLeaf) add("\n", pos);
  });
}

const isReadable = ({ marks }: Node) =>
  !marks.some(({ type }) => type.name === "footnoteRef" || type.name === "deletion");

/** A line of a passage; its text is neither blank nor begins or ends with a space. */
export interface PassageLine {
  text: string;
  /** The index in the passage of its first character. */
  start: number;
}

export const listLines = ({ text }: Passage): PassageLine[] =>
  [...text.matchAll(/\S(?:[^\n]*\S)?/g)].map((match) => ({ text: match[0], start: match.index }));
