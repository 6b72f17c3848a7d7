import { Selection } from "prosemirror-state";
import type { EditorCommand } from "../../schema/base/extension";
import type { FieldAttrs } from "../../schema/base/nodeAttrs";

/** Puts the page's number or the number of all pages before what is selected. */
export const insertPageField =
  (fieldType: "PAGE" | "NUMPAGES"): EditorCommand =>
  (state, dispatch) => {
    const attrs: Partial<FieldAttrs> = {
      fieldType,
      instruction: ` ${fieldType} \\* MERGEFORMAT `,
      fieldKind: "simple",
      dirty: true,
    };
    // A selection of everything begins before the first paragraph.
    const { $from } = Selection.near(state.selection.$from);
    const marks = state.storedMarks ?? $from.marks();
    const field = state.schema.node("field", attrs, undefined, marks);
    dispatch?.(state.tr.insert($from.pos, field));
    return true;
  };
