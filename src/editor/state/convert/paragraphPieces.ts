import { Fragment, type Node } from "prosemirror-model";
import { comparePieces } from "../../../model/comparePieces";
import type { ParagraphContent } from "../../../model/paragraph";
import { remember } from "../../../model/remember";
import type { ParagraphOrigin } from "./blockOrigins";
import type { EditedParagraph } from "./compareContent";
import { isHidden } from "./inlineToNodes";

/** So many runs are compared in a moment. */
const RUNS_PER_PIECE = 100;

/** A paragraph as it was read, or a piece of a long one that holds nothing but text. */
export type ParagraphPiece = Readonly<{
  origin: ParagraphOrigin;
  /** What showed the piece; none for a whole paragraph. */
  items: readonly Node[];
}>;

export const piecesOf = remember((origin: ParagraphOrigin): readonly ParagraphPiece[] => {
  const { block, nodes } = origin;
  const [paragraph, ...others] = nodes;
  const isLong = block.content.length > 2 * RUNS_PER_PIECE;
  const isPlain =
    isLong && others.length === 0 && !block.markChanges && block.content.every(isText);
  if (!paragraph || !isPlain) return [{ origin, items: [] }];

  const pieces: ParagraphPiece[] = [];
  let [firstRun, firstNode, node] = [0, 0, 0];
  const addPiece = (end: number) => {
    const content = block.content.slice(firstRun, end);
    const items = paragraph.children.slice(firstNode, node);
    const piece = { block: { ...block, content }, nodes: [paragraph.copy(Fragment.from(items))] };
    pieces.push({ origin: { ...origin, ...piece }, items });
    [firstRun, firstNode] = [end, node];
  };
  let rest = 0; // of the text of the last node, behind the runs so far
  for (const [index, item] of block.content.entries()) {
    if (rest === 0 && index - firstRun >= RUNS_PER_PIECE) addPiece(index);
    for (rest -= lengthOf(item); rest < 0; node++) rest += paragraph.child(node).nodeSize;
  }
  addPiece(block.content.length);
  return pieces;
});

const isText = (item: ParagraphContent) =>
  item.type === "run" && !isHidden(item) && item.content.every(({ type }) => type === "text");

function lengthOf(item: ParagraphContent): number {
  let length = 0;
  if (item.type !== "run") return length;
  for (const inner of item.content) if (inner.type === "text") length += inner.text.length;
  return length;
}

type Contents = readonly (readonly ParagraphContent[])[];

/**
 * What each of the paragraphs now holds. A piece that is still there stays as it was read; `merge` gives the
 * content of what stands between those.
 */
export function mergePieces<Paragraph extends EditedParagraph>(
  pieces: readonly ParagraphPiece[],
  present: readonly Paragraph[],
  merge: (origins: readonly ParagraphOrigin[], present: readonly Paragraph[]) => Contents,
): ParagraphContent[][] {
  const nodes = present.flatMap((paragraph) => paragraph.nodes);
  let count = 0;
  const paragraphs = present.map((paragraph) => {
    const start = count;
    count += paragraph.nodes.length;
    const contents: (readonly ParagraphContent[])[] = [];
    return { paragraph, start, end: count, contents };
  });
  const findParagraphs = (from: number, to: number) => {
    const found = paragraphs.filter(({ start, end }) => start < to && end > from);
    return found.length > 0 ? found : paragraphs.slice(-1);
  };
  const isInOne = (from: number, to: number) => findParagraphs(from, to).length === 1;
  for (const { from, to, pieces: some, isSame } of comparePieces(pieces, nodes, isInOne)) {
    const origins = some.map(({ origin }) => origin);
    const touched = findParagraphs(from, to);
    const merged = isSame
      ? origins.map(({ block }) => block.content)
      : merge(
          origins,
          touched.map(({ paragraph, start, end }) => ({
            ...paragraph,
            nodes: nodes.slice(Math.max(start, from), Math.min(end, to)),
          })),
        );
    for (const [index, { contents }] of touched.entries()) contents.push(merged[index] ?? []);
  }
  return paragraphs.map(({ contents }) => contents.flat());
}
