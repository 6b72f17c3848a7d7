import type { Node } from "prosemirror-model";
import { fieldAttrs } from "../base/nodeAttrs";

/** What plain text has for a node without text. With nothing, the words on either side would touch. */
export function plainTextOf(leaf: Node): string {
  switch (leaf.type.name) {
    case "tab":
      return "\t";
    case "hardBreak":
      return "\n";
    case "field":
      return fieldAttrs(leaf).displayText;
    default:
      return "";
  }
}
