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
  const isBehind = ({ pmStart = 0 }: FlowRun) => pmStart >= to - distance;
  const behind = result.runs.filter(isBehind);
  if (distance !== 0) for (const run of behind) movePiece(run, distance);
  return [
    ...result.runs.filter(({ pmStart = 0 }) => pmStart < from),
    ...convert(Fragment.from(children.slice(start, end)), from),
    ...behind,
  ];
}

function sizeOf(nodes: readonly Node[], from: number, to: number): number {
  let size = 0;
  for (let index = from; index < to; index++) size += nodes[index]?.nodeSize ?? 0;
  return size;
}
