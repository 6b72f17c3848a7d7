import { Fragment, type Node } from "prosemirror-model";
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
  /** What showed the piece. */
  nodes?: readonly Node[];
}>;

export const piecesOf = remember((origin: ParagraphOrigin): readonly ParagraphPiece[] => {
  const { block, nodes } = origin;
  const [paragraph, ...others] = nodes;
  const isLong = block.content.length > 2 * RUNS_PER_PIECE;
  if (!isLong || !paragraph || others.length > 0 || block.markChange) return [{ origin }];
  if (!block.content.every(isText)) return [{ origin }];

  const pieces: ParagraphPiece[] = [];
  let [firstRun, firstNode, node] = [0, 0, 0];
  const addPiece = (end: number) => {
    const content = block.content.slice(firstRun, end);
    const shown = paragraph.children.slice(firstNode, node);
    const piece = { block: { ...block, content }, nodes: [paragraph.copy(Fragment.from(shown))] };
    pieces.push({ origin: { ...origin, ...piece }, nodes: shown });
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

  let at = 0;
  let changed: ParagraphOrigin[] = [];
  const mergeChanged = (end: number) => {
    if (changed.length === 0 && end === at) return;
    const touched = paragraphs.filter((one) => one.start < end && one.end > at);
    const parts = touched.length > 0 ? touched : paragraphs.slice(-1);
    const merged = merge(
      changed,
      parts.map((one) => ({
        ...one.paragraph,
        nodes: nodes.slice(Math.max(one.start, at), Math.min(one.end, end)),
      })),
    );
    for (const [index, { contents }] of parts.entries()) contents.push(merged[index] ?? []);
    changed = [];
    at = end;
  };
  for (const [index, { origin, nodes: shown = [] }] of pieces.entries()) {
    const [first] = shown;
    const start = first && nodes[at] !== first ? nodes.indexOf(first, at) : at;
    const end = start + shown.length;
    const isThere =
      first &&
      start >= 0 &&
      (start === at || changed.length > 0) &&
      shown.every((node, offset) => node === nodes[start + offset]) &&
      // What was written beside a piece belongs to it.
      nodes[end] === pieces[index + 1]?.nodes?.[0];
    const paragraph = isThere && paragraphs.find((one) => one.start <= start && end <= one.end);
    if (paragraph) {
      mergeChanged(start);
      paragraph.contents.push(origin.block.content);
      at = end;
    } else changed.push(origin);
  }
  mergeChanged(nodes.length);
  return paragraphs.map(({ contents }) => contents.flat());
}
