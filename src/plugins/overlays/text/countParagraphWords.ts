import type { Node } from "prosemirror-model";
import { plainTextOf } from "../../../editor/schema/input/plainTextOf";
import { countWords } from "../../../model/countWords";
import { remember } from "../../../model/remember";

/** Those that the author will have written: without deleted text and the numbers of notes. */
export const countParagraphWords = remember((paragraph: Node) => {
  let text = "";
  paragraph.descendants((node) => {
    if (!node.isText) text += plainTextOf(node);
    else if (!node.marks.some(({ type }) => UNCOUNTED.includes(type.name))) text += node.text;
  });
  return countWords(text);
});

const UNCOUNTED = ["deletion", "footnoteRef"];
