import type { EditorCommand } from "../../schema/base/extension";
import { changeRange, inlineStretches } from "./textRanges";

/** Settles all tracked changes between two positions, whoever made them. */
export const resolveChange =
  (from: number, to: number, mode: "accept" | "reject"): EditorCommand =>
  (state, dispatch) => {
    const { insertion, deletion } = state.schema.marks;
    if (!insertion || !deletion) return false;
    // The list of changes may be older than the document.
    const end = Math.min(to, state.doc.content.size);
    if (!dispatch || from >= end) return true;
    const [kept, removed] = mode === "accept" ? [insertion, deletion] : [deletion, insertion];
    const { tr } = state;
    changeRange(tr, from, end, (part, start, stop) => {
      part.removeMark(start, stop, kept);
      const gone = inlineStretches(part.doc, start, stop).filter(({ node }) =>
        removed.isInSet(node.marks),
      );
      // Back to front, so that the positions still to come stay valid.
      for (const stretch of gone.toReversed()) part.delete(stretch.from, stretch.to);
    });
    if (tr.docChanged) dispatch(tr);
    return true;
  };

export const acceptChange = (from: number, to: number) => resolveChange(from, to, "accept");
export const rejectChange = (from: number, to: number) => resolveChange(from, to, "reject");
