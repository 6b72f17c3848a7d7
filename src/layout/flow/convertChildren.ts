import type { Node } from "prosemirror-model";
import { findDifference } from "./findDifference";

/** What a node became when it was converted last. */
export interface Converted<Result> {
  readonly node: Node;
  readonly result: Result;
}

/**
 * Converts the children of a node that stands at `startPos`. Each is told what became of the child
 * that stood in its place `before`: when that is the same node, the result can be kept.
 */
export function convertChildren<Result>(
  { children }: Node,
  startPos: number,
  before: { readonly node?: Node; readonly results?: readonly Result[] },
  convert: (child: Node, pos: number, before?: Converted<Result>) => Result,
): Result[] {
  const childrenBefore = before.node?.children ?? [];
  const { end, endBefore } = findDifference(children, childrenBefore);
  let pos = startPos + 1;
  return children.map((child, index) => {
    const childPos = pos;
    pos += child.nodeSize;
    if (index < end && index >= endBefore) return convert(child, childPos);
    const indexBefore = index < end ? index : index - end + endBefore;
    const node = childrenBefore[indexBefore];
    const result = before.results?.[indexBefore];
    return convert(child, childPos, node && result && { node, result });
  });
}
