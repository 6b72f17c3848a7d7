import type { MarkType } from "prosemirror-model";
import { changeBlocks } from "../base/changeBlocks";
import type { EditorSchema, MarkName } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";

/** Makes the selected text plain or, at a cursor, the text that is typed next. */
export const clearFormatting: EditorCommand = (state, dispatch) => {
  if (!dispatch) return true;
  const { tr, selection } = state;
  if (selection.empty) {
    dispatch(tr.setStoredMarks([]));
    return true;
  }
  const types = formattingMarks(state.schema);
  for (const { $from, $to } of selection.ranges) {
    changeBlocks(tr, $from.pos, $to.pos, (part, from, to) => {
      for (const type of types) part.removeMark(from, to, type);
    });
  }
  dispatch(tr.scrollIntoView());
  return true;
};

const formattingMarks = ({ marks }: EditorSchema): MarkType[] =>
  Object.values(marks).filter(({ name }) => !CONTENT_MARKS.has(name));

/** These say what the text is, not how it looks. */
const CONTENT_MARKS: ReadonlySet<string> = new Set<MarkName>([
  "footnoteRef",
  "insertion",
  "deletion",
  "comment",
]);
