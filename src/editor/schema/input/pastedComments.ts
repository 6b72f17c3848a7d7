import type { Node, Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { markAttrs } from "../base/markAttrs";
import { mapMarks } from "../marks/mapMarks";

/**
 * Takes from pasted text the comments that other text has already. In a file a comment has one range:
 * it would go from the one text to the other, and cover all between them.
 */
export function withoutRepeatedComments(slice: Slice, { state }: EditorView): Slice {
  const { doc, selection } = state;
  const taken = new Set<number>();
  const collect = ({ marks }: Node) => {
    for (const mark of marks) {
      if (mark.type.name === "comment") taken.add(markAttrs<"comment">(mark).commentId);
    }
  };
  doc.nodesBetween(0, selection.from, collect);
  doc.nodesBetween(selection.to, doc.content.size, collect);
  return mapMarks(slice, ({ marks }) =>
    marks.filter(
      (mark) => mark.type.name !== "comment" || !taken.has(markAttrs<"comment">(mark).commentId),
    ),
  );
}
