import type { Node } from "prosemirror-model";

/** The running text of a document, or of a part of it. */
export interface FlattenedText {
  combined: string;
  posMap: PositionMap;
}

/**
 * Where the characters of a flattened text stand in the document. Kept for each piece of text, since a
 * number for each character would take more time than the search for names.
 */
export interface PositionMap {
  /** At which characters the pieces begin. */
  starts: Uint32Array;
  /** The document positions of these characters. */
  positions: Uint32Array;
}

/** Stands between the texts of two blocks, so that no word and no quotation reaches over them. */
export const BLOCK_END = "\u2029";
/** Stands for what is no text: a line break, a tab, a picture, a field or the number of a note. */
export const OBJECT = "\uFFFC";

/** Text that is deleted as a tracked change is left out. */
export const collectDocText = (doc: Node): FlattenedText =>
  collectDocTextRange(doc, 0, doc.childCount - 1);

/** The text of the top-level blocks with these indices, both included. */
export function collectDocTextRange(
  doc: Node,
  fromBlockIdx: number,
  toBlockIdx: number,
): FlattenedText {
  const blocks = doc.children.slice(fromBlockIdx, toBlockIdx + 1);
  return collectText(blocks, doc.resolve(0).posAtIndex(fromBlockIdx));
}

/** The text of neighbours, the first of which stands at `pos`. */
export function collectText(nodes: readonly Node[], pos: number): FlattenedText {
  const pieces: TextPiece[] = [];
  let at = pos;
  for (const node of nodes) {
    addPieces(pieces, node, at);
    at += node.nodeSize;
  }
  return joinPieces(pieces);
}

/** The same text of one block, without the positions. */
export function getBlockText(block: Node): string {
  const pieces: TextPiece[] = [];
  addPieces(pieces, block, 0);
  return pieces.map(({ text }) => text).join("");
}

/** The document range of a hit: `end` is the character after it. */
export const getHitRange = (posMap: PositionMap, start: number, end: number) => ({
  from: getPosition(posMap, start),
  to: getPosition(posMap, end - 1) + 1,
});

function getPosition({ starts, positions }: PositionMap, character: number): number {
  let piece = 0;
  let end = starts.length;
  while (end - piece > 1) {
    const middle = (piece + end) >> 1;
    if ((starts[middle] ?? 0) <= character) piece = middle;
    else end = middle;
  }
  return (positions[piece] ?? 0) + character - (starts[piece] ?? 0);
}

interface TextPiece {
  text: string;
  pos: number;
}

// Runs over whole books.
function addPieces(pieces: TextPiece[], node: Node, pos: number): void {
  if (node.isText) {
    if (!hasMark(node, "deletion")) {
      pieces.push({ text: hasMark(node, "footnoteRef") ? OBJECT : (node.text ?? ""), pos });
    }
  } else if (node.isLeaf) {
    pieces.push({ text: OBJECT, pos });
  } else {
    if (node.isTextblock && pieces.length > 0) pieces.push({ text: BLOCK_END, pos });
    for (let index = 0, childPos = pos + 1; index < node.childCount; index++) {
      const child = node.child(index);
      addPieces(pieces, child, childPos);
      childPos += child.nodeSize;
    }
  }
}

function hasMark({ marks }: Node, name: string): boolean {
  for (const mark of marks) if (mark.type.name === name) return true;
  return false;
}

function joinPieces(pieces: readonly TextPiece[]): FlattenedText {
  let length = 0;
  const starts = Uint32Array.from(pieces, ({ text }) => {
    length += text.length;
    return length - text.length;
  });
  const positions = Uint32Array.from(pieces, ({ pos }) => pos);
  return { combined: pieces.map(({ text }) => text).join(""), posMap: { starts, positions } };
}
