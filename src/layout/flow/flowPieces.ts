import type { FlowBlock, TextFlowRun } from "./flowBlock";

/** What has a place in the editing document. */
interface FlowPiece {
  pmStart?: number;
  pmEnd?: number;
}

/** Not where the text is one thing in the document, such as a field or an equation. */
export const hasLetterPositions = ({ text, pmStart = 0, pmEnd = 0 }: TextFlowRun) =>
  pmEnd - pmStart === text.length;

/** Visits a block, its runs, and all that its cells hold. */
export function forEachPiece(block: FlowBlock, visit: (piece: FlowPiece) => void): void {
  visit(block);
  if (block.kind === "paragraph") {
    for (const run of block.runs) visit(run);
  } else if (block.kind === "table") {
    for (const row of block.rows) {
      for (const cell of row.cells) {
        for (const inner of cell.blocks) forEachPiece(inner, visit);
      }
    }
  }
}

/** Lets the blocks follow the editing document. */
export function moveBlocks(blocks: readonly FlowBlock[], distance: number): void {
  const move = (piece: FlowPiece) => movePiece(piece, distance);
  for (const block of blocks) forEachPiece(block, move);
}

export function movePiece(piece: FlowPiece, distance: number): void {
  piece.pmStart = (piece.pmStart ?? 0) + distance;
  piece.pmEnd = (piece.pmEnd ?? 0) + distance;
}
