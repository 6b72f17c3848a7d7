import type { SourceHolder, SourceNode, SourceStretch } from "../../model/source";
import { fillFrames } from "./fillFrames";
import { leavesIn } from "./leavesIn";
import { tagsAround } from "./partText";

/** Something to write, and where what it was made of stands in the file. */
export type TextPiece = Readonly<{ text: string; place?: SourceStretch | undefined }>;

/**
 * What an element of `source` holds when `pieces` take the place of the records that were read from it. A
 * piece with a place stands there, as long as it has not moved among the others.
 */
export function placePieces(
  source: string,
  element: SourceHolder,
  pieces: readonly TextPiece[],
): readonly string[] {
  const leaves = leavesIn(source, element, (node: SourceNode) => {
    if (node.type !== "wrapper") return undefined;
    const [tag, close] = tagsAround(node, source);
    return { ...node, frame: { tag, properties: "", close, owner: node } };
  });
  const byPlace = new Map<SourceStretch | undefined, (typeof leaves)[number]>(
    leaves.flatMap((leaf) => (leaf.node ? [[leaf.node, leaf]] : [])),
  );
  const inOrder = findInOrder(pieces, (piece) => byPlace.get(piece.place)?.start);
  const parts = pieces.map((piece) => {
    const leaf = inOrder.has(piece) ? byPlace.get(piece.place) : undefined;
    return { ...leaf, written: piece.text, frames: leaf?.around };
  });
  const replaced = new Set<SourceStretch | undefined>(pieces.map(({ place }) => place));
  const records = leaves.filter(({ node }) => isRecord(node));
  return fillFrames(parts, {
    leaves: leaves.filter(({ node }) => !isRecord(node) && !(node && replaced.has(node))),
    filled: new Set(records.flatMap(({ around }) => around.map(({ owner }) => owner))),
  });
}

const isRecord = (node: SourceNode | undefined) =>
  node?.type === "paragraph" || node?.type === "table";

/** The most pieces that can keep their places when each must stand behind the one before. */
function findInOrder<Piece>(
  pieces: readonly Piece[],
  startOf: (piece: Piece) => number | undefined,
): ReadonlySet<Piece> {
  type Chain = Readonly<{ piece: Piece; start: number; before: Chain | undefined }>;
  // chains[n] is the chain of n + 1 pieces that ends earliest in the file.
  const chains: Chain[] = [];
  for (const piece of pieces) {
    const start = startOf(piece);
    if (start === undefined) continue;
    const length = chains.findLastIndex((chain) => chain.start < start) + 1;
    // Of several pieces with one place the first has it.
    if (chains[length]?.start !== start) {
      chains[length] = { piece, start, before: chains[length - 1] };
    }
  }
  const inOrder = new Set<Piece>();
  for (let chain = chains.at(-1); chain; chain = chain.before) inOrder.add(chain.piece);
  return inOrder;
}
