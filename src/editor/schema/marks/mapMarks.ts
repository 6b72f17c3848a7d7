import type { Mark, Node, Slice } from "prosemirror-model";
import { mapNodes } from "../base/mapNodes";

/** Gives other marks to the text, the pictures and the like in a slice. */
export const mapMarks = (slice: Slice, change: (leaf: Node) => readonly Mark[]): Slice =>
  mapNodes(slice, (node) => (node.isLeaf && node.isInline ? node.mark(change(node)) : node));
