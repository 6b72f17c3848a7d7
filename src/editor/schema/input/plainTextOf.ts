import { Fragment, type Node } from "prosemirror-model";
import { fieldAttrs } from "../base/nodeAttrs";
import { isNoteNumber } from "../marks/noteNumbers";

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

/** What other programs get: without the numbers of notes, which stay behind. */
export function copyAsPlainText(content: Fragment, paragraphSeparator: string): string {
  const copied = withoutNoteNumbers(content);
  return copied.textBetween(0, copied.size, paragraphSeparator, plainTextOf);
}

const withoutNoteNumbers = ({ content }: Fragment): Fragment =>
  Fragment.from(
    content.flatMap((node) => {
      if (node.isLeaf) return isNoteNumber(node) ? [] : node;
      return node.copy(withoutNoteNumbers(node.content));
    }),
  );
