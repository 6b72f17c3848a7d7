import { Mark } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import type { TextFormatting } from "../../../model/formatting";
import type { MarkName } from "../base/editorSchema";
import { attrsOfStyle } from "../base/paragraphStyles";
import { cursorParagraphAttrs } from "../base/selectedParagraphs";
import { currentMarks } from "./currentMarks";
import { defaultFormattingToMarks } from "./defaultTextFormatting";

/**
 * The font with which a paragraph that is split off at the cursor begins, and what its style gives it
 * beside that; null when no font is set.
 */
export function startingMarks(state: EditorState): readonly Mark[] | null {
  const { styleId = null, defaultTextFormatting } = cursorParagraphAttrs(state) ?? {};
  const toMarks = (formatting: TextFormatting | null | undefined) =>
    defaultFormattingToMarks(formatting ?? {}, state.schema);
  const font = [currentMarks(state), toMarks(defaultTextFormatting)]
    .map((marks) => marks.filter(isFontMark))
    .find((marks) => marks.length > 0);
  if (!font) return null;
  const { defaultTextFormatting: ofStyle } = attrsOfStyle(state, styleId);
  return Mark.setFrom([...font, ...toMarks(ofStyle).filter((mark) => !isFontMark(mark))]);
}

const FONT_MARK_NAMES: ReadonlySet<string> = new Set<MarkName>([
  "fontFamily",
  "fontSize",
  "textColor",
]);
const isFontMark = ({ type }: Mark) => FONT_MARK_NAMES.has(type.name);
