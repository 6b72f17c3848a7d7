import type { Node } from "prosemirror-model";
import { inlineNodesOf, isWriting } from "../../state/convert/inlineNodes";
import { createFinder, type FindOptions } from "../../ui/find/findAllMatches";

export interface TextRange {
  from: number;
  to: number;
}

/**
 * Where the text was found, from its first letter to its last. There are several ranges when something
 * else stands between the letters, such as a picture, the number of a note or a deleted word.
 */
export type PageMatch = readonly TextRange[];

/** In the order of the text. Fields and deleted text are not found, nor what no page shows. */
export function findOnPages(doc: Node, searchText: string, options: FindOptions): PageMatch[] {
  const findAll = createFinder(searchText, options);
  const matches: PageMatch[] = [];
  doc.descendants((node, pos) => {
    if (node.isTextblock) {
      const pieces = listPieces(node, pos + 1);
      const text = pieces.map((piece) => piece.text).join("");
      const locate = createLocator(pieces);
      for (const { start, end } of findAll(text)) {
        matches.push(locate(start, end));
      }
    }
    return !node.isTextblock && node.type.name !== "textBox";
  });
  return matches;
}

interface Piece {
  text: string;
  pos: number;
}

/** Finds where letters of a paragraph stand in the document. To be asked for one match after the other. */
function createLocator(pieces: readonly Piece[]): (start: number, end: number) => PageMatch {
  let index = 0;
  let offset = 0; // of that piece in the text
  return (start, end) => {
    const ranges: TextRange[] = [];
    for (let piece = pieces[index]; piece && offset < end; piece = pieces[index]) {
      const { text, pos } = piece;
      const from = pos + Math.max(start - offset, 0);
      const to = pos + Math.min(end - offset, text.length);
      const before = ranges.at(-1);
      if (from < to) {
        if (before?.to === from) before.to = to;
        else ranges.push({ from, to });
      }
      // The next match can begin in the same piece.
      if (offset + text.length > end) break;
      offset += text.length;
      index++;
    }
    return ranges;
  };
}

/** The text that can be found in a paragraph, or in a content control of it. */
function listPieces(parent: Node, start: number): Piece[] {
  let end = start;
  return inlineNodesOf(parent).flatMap((node) => {
    const pos = end;
    end += node.nodeSize;
    if (!node.isLeaf) return listPieces(node, pos + 1);
    const text = getText(node);
    return text ? { text, pos } : [];
  });
}

function getText(node: Node): string {
  if (node.marks.some(({ type }) => type.name === "deletion")) return "";
  if (node.type.name === "tab") return "\t";
  if (node.type.name === "hardBreak") return "\n";
  return (isWriting(node) && node.text) || "";
}
