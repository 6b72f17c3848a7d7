import type { Slice } from "prosemirror-model";
import { mapNodes } from "../base/mapNodes";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";

/** Changes attributes of the paragraphs in a slice; those for which `change` gives null stay. */
export const mapParagraphs = (
  slice: Slice,
  change: (attrs: ParagraphAttrs) => Partial<ParagraphAttrs> | null,
): Slice =>
  mapNodes(slice, (node) => {
    const changes = node.isTextblock ? change(paragraphAttrs(node)) : null;
    return changes ? node.type.create({ ...node.attrs, ...changes }, node.content) : node;
  });
