import type { Mark } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { defaultFormattingToMarks } from "./defaultTextFormatting";
import { cursorParagraphAttrs } from "./selectedParagraphs";

/** How text typed at the selection's start looks; an empty paragraph remembers it. */
export function currentMarks(state: EditorState): readonly Mark[] {
  const { $from } = state.selection;
  if (state.storedMarks) return state.storedMarks;
  const isEmpty = $from.parent.content.size === 0;
  const remembered = isEmpty && cursorParagraphAttrs(state)?.defaultTextFormatting;
  return remembered ? defaultFormattingToMarks(remembered, state.schema) : $from.marks();
}
