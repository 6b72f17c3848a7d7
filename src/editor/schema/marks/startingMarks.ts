import type { Mark } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import type { MarkName } from "../base/editorSchema";
import { cursorParagraphAttrs } from "../base/selectedParagraphs";
import { currentMarks } from "./currentMarks";
import { defaultFormattingToMarks } from "./defaultTextFormatting";

/** The font with which a paragraph that is split off at the cursor begins; null when none is set. */
export function startingMarks(state: EditorState): readonly Mark[] | null {
  const remembered = cursorParagraphAttrs(state)?.defaultTextFormatting ?? {};
  const choices = [currentMarks(state), defaultFormattingToMarks(remembered, state.schema)];
  return (
    choices.map((marks) => marks.filter(isStyleMark)).find((marks) => marks.length > 0) ?? null
  );
}

const STYLE_MARK_NAMES: ReadonlySet<string> = new Set<MarkName>([
  "fontFamily",
  "fontSize",
  "textColor",
]);
const isStyleMark = ({ type }: Mark) => STYLE_MARK_NAMES.has(type.name);
