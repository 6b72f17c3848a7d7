import { Fragment, type Node } from "prosemirror-model";
import type { Converted } from "./convertChildren";
import { findDifference } from "./findDifference";
import type { FlowRun, ParagraphBlock } from "./flowBlock";
import { movePiece } from "./flowPieces";

/**
 * The runs of a paragraph that was there `before`, at the same place. A whole book can stand in one: only
 * its changed content is converted, and the runs behind that move along.
 */
export function renewRuns(
  { children, content }: Node,
  { node, result }: Converted<ParagraphBlock>,
  convert: (content: Fragment, pos: number) => FlowRun[],
): FlowRun[] {
  const { start, end } = findDifference(children, node.children);
  const pos = (result.pmStart ?? 0) + 1;
  const from = pos + sizeOf(children, 0, start);
  const to = from + sizeOf(children, start, end);
  const distance = content.size - node.content.size;
  const before = result.runs.slice(0, countBefore(result.runs, from));
  const behind = result.runs.slice(countBefore(result.runs, to - distance));
  if (distance !== 0) for (const run of behind) movePiece(run, distance);
  return before.concat(convert(Fragment.from(children.slice(start, end)), from), behind);
}

/** How many runs begin before `pos`. */
function countBefore(runs: readonly FlowRun[], pos: number): number {
  let from = 0;
  let to = runs.length;
  while (from < to) {
    const middle = (from + to) >> 1;
    if ((runs[middle]?.pmStart ?? 0) < pos) from = middle + 1;
    else to = middle;
  }
  return from;
}

function sizeOf(nodes: readonly Node[], from: number, to: number): number {
  let size = 0;
  for (let index = from; index < to; index++) size += nodes[index]?.nodeSize ?? 0;
  return size;
}
