import { toggleMark as toolkitToggle } from "prosemirror-commands";
import { closeHistory } from "prosemirror-history";
import type { Attrs, Mark, MarkType } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";
import type { Transform } from "prosemirror-transform";
import { changeText, isLongParagraph } from "../base/changeBlocks";
import type { EditorCommand } from "../base/extension";
import {
  cursorParagraphAttrs,
  selectionStart,
  setParagraphAttrs,
} from "../base/selectedParagraphs";
import { currentMarks } from "./currentMarks";
import { storedMarksToTextFormatting } from "./defaultTextFormatting";

/** Marks the selected text or, at a cursor, the text that is typed next. */
export function setMark(type: MarkType, attrs?: Attrs): EditorCommand {
  const mark = type.create(attrs);
  return changeMarks(
    (marks) => mark.addToSet(marks),
    (part, from, to) => part.addMark(from, to, mark),
  );
}

export const removeMark = (type: MarkType): EditorCommand =>
  changeMarks(
    (marks) => type.removeFromSet(marks),
    (part, from, to) => part.removeMark(from, to, type),
  );

/** Off when any of the selected text has the mark, else on. */
export function toggleMark(type: MarkType): EditorCommand {
  const toggle = toolkitToggle(type);
  return (state, dispatch) => {
    const { $from, $to, empty, ranges } = state.selection;
    if (!dispatch || !toggle(state)) return toggle(state);
    if (empty) {
      // The toolkit would forget what an empty paragraph remembers.
      const marks = currentMarks(state);
      const isOn = type.isInSet(marks);
      const next = isOn ? type.removeFromSet(marks) : type.create().addToSet(marks);
      dispatch(formatNextText(state.tr, next));
      return true;
    }
    // It takes seconds for the paragraphs of a whole book.
    const isInParagraph = $from.sameParent($to) && $from.parent.inlineContent;
    if (isInParagraph && !isLongParagraph($from.parent)) return toggle(state, dispatch);
    const isOn = ranges.some((range) =>
      state.doc.rangeHasMark(range.$from.pos, range.$to.pos, type),
    );
    return (isOn ? removeMark(type) : setMark(type))(state, dispatch);
  };
}

export const changeMarks =
  (
    ofNextText: (marks: readonly Mark[]) => readonly Mark[],
    ofSelection: (part: Transform, from: number, to: number) => void,
  ): EditorCommand =>
  (state, dispatch) => {
    if (!dispatch) return true;
    const { tr, selection } = state;
    if (selection.empty) {
      formatNextText(tr, ofNextText(currentMarks(state)));
      dispatch(saveStoredMarksToParagraph(state, tr));
      return true;
    }
    for (const { $from, $to } of selection.ranges) {
      changeText(tr, $from.pos, $to.pos, ofSelection);
    }
    dispatch(tr.scrollIntoView());
    return true;
  };

/** Text in a format chosen for it is undone without the text before it. */
export const formatNextText = (tr: Transaction, marks: readonly Mark[]): Transaction =>
  closeHistory(tr.setStoredMarks(marks));

/** An empty paragraph remembers the marks chosen in it. `state` is the one before `tr`. */
export function saveStoredMarksToParagraph(state: EditorState, tr: Transaction): Transaction {
  const $from = selectionStart(state);
  if (!cursorParagraphAttrs(state) || $from.parent.textContent) return tr;
  const marks = (tr.storedMarksSet ? tr.storedMarks : state.storedMarks) ?? [];
  setParagraphAttrs(tr, $from.before(), {
    defaultTextFormatting: marks.length > 0 ? storedMarksToTextFormatting(marks) : null,
  });
  // The change of the paragraph has cleared them.
  return tr.setStoredMarks(marks);
}
