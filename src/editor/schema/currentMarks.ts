import type { Mark } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { defaultFormattingToMarks } from "./defaultTextFormatting";
import { cursorParagraphAttrs } from "./selectedParagraphs";

/** How text typed at the selection's start looks. */
export const currentMarks = (state: EditorState): readonly Mark[] =>
  state.storedMarks ?? rememberedMarks(state) ?? state.selection.$from.marks();

/** What an empty paragraph remembers of the look of its text; null where there is text to go by. */
export function rememberedMarks(state: EditorState): readonly Mark[] | null {
  const isEmpty = state.selection.$from.parent.content.size === 0;
  const formatting = isEmpty && cursorParagraphAttrs(state)?.defaultTextFormatting;
  return formatting ? defaultFormattingToMarks(formatting, state.schema) : null;
}
