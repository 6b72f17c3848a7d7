import type { Mark } from "prosemirror-model";
import { type EditorState, NodeSelection } from "prosemirror-state";
import { definedFields } from "../../model/definedFields";
import type { TextFormatting } from "../../model/formatting";
import { cursorParagraphAttrs, selectionStart } from "../schema/base/selectedParagraphs";
import { extractSelectionContext, type SelectionContext } from "../schema/input/selectionTracker";
import { currentMarks } from "../schema/marks/currentMarks";
import { marksToFormatting } from "../schema/marks/defaultTextFormatting";

/** What the toolbar shows for a selection. */
export interface SelectionState
  extends Pick<
    SelectionContext,
    | "hasSelection"
    | "isMultiParagraph"
    | "paragraphFormatting"
    | "startParagraphIndex"
    | "endParagraphIndex"
  > {
  /** At the selection's start. */
  textFormatting: TextFormatting;
  /** Of the paragraph that holds the selection's start. */
  styleId: string | null;
}

/** Runs at every change of the selection: looks at the paragraph around its start only. */
export function extractSelectionState(state: EditorState): SelectionState {
  const context = extractSelectionContext(state);
  return {
    hasSelection: context.hasSelection,
    isMultiParagraph: context.isMultiParagraph,
    textFormatting: textFormattingAtStart(state),
    paragraphFormatting: context.paragraphFormatting,
    styleId: cursorParagraphAttrs(state)?.styleId || null,
    startParagraphIndex: context.startParagraphIndex,
    endParagraphIndex: context.endParagraphIndex,
  };
}

function textFormattingAtStart(state: EditorState): TextFormatting {
  const { selection } = state;
  const { $to, empty } = selection;
  const $from = selectionStart(state);
  // The text before a selected word says nothing about that word.
  const marksInText = (empty ? null : $from.marksAcross($to)) ?? $from.marks();
  const marks = marksInText.length > 0 ? marksInText : (state.storedMarks ?? []);
  const remembered = cursorParagraphAttrs(state)?.defaultTextFormatting;
  const isPlain = marks.length === 0 && $from.parent.textContent === "";
  if (remembered && isPlain) return { ...remembered };
  // A picture has no font: it stands among text that has one.
  const isBesideText = marks.length === 0 && (empty || selection instanceof NodeSelection);
  return shownFormatting(isBesideText ? currentMarks(state) : marks);
}

function shownFormatting(marks: readonly Mark[]): TextFormatting {
  const { color, fontFamily, ...others } = marksToFormatting(marks);
  return definedFields<TextFormatting>({
    ...others,
    color: color && definedFields({ rgb: color.rgb, themeColor: color.themeColor }),
    fontFamily: fontFamily && definedFields({ ascii: fontFamily.ascii, hAnsi: fontFamily.hAnsi }),
  });
}
