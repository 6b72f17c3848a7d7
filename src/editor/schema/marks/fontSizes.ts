import type { Mark } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import type { EditorCommand } from "../base/extension";
import { markAttrs } from "../base/markAttrs";
import { changeMarks } from "./markCommands";

// In half-points; undefined for text that says nothing of its size.

type Size = number | undefined;

/** Gives every piece of the selected text, or the text that is typed next, the size that follows its own. */
export const changeFontSizes =
  (next: (size: Size) => number): EditorCommand =>
  (state, dispatch) => {
    const resize = (marks: readonly Mark[]) =>
      state.schema.mark("fontSize", { size: next(sizeOf(marks)) });
    const change = changeMarks(
      (marks) => resize(marks).addToSet(marks),
      (part, from, to) =>
        part.doc.nodesBetween(from, to, ({ isInline, isLeaf, marks, nodeSize }, pos) => {
          if (!isInline || !isLeaf) return;
          part.addMark(Math.max(from, pos), Math.min(to, pos + nodeSize), resize(marks));
        }),
    );
    return change(state, dispatch);
  };

/** Whether the selected text has more than one size. */
export function hasSeveralSizes({ doc, selection }: EditorState): boolean {
  const sizes = new Set<Size>();
  for (const { $from, $to } of selection.ranges) {
    doc.nodesBetween($from.pos, $to.pos, ({ isText, marks }) => {
      if (isText) sizes.add(sizeOf(marks));
      return sizes.size < 2;
    });
  }
  return sizes.size > 1;
}

function sizeOf(marks: readonly Mark[]): Size {
  const mark = marks.find(({ type }) => type.name === "fontSize");
  return mark && markAttrs<"fontSize">(mark).size;
}
