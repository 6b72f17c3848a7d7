import { Mark, type Slice } from "prosemirror-model";
import type { DirectEditorProps, EditorView } from "prosemirror-view";
import {
  clipboardParser,
  createClipboardSerializer,
  isCopiedText,
  withNoteNumbers,
} from "./clipboard";
import { withoutRepeatedBookmarks } from "./input/pastedBookmarks";
import { withoutRepeatedComments } from "./input/pastedComments";
import { withEndOfPlace } from "./input/pastedEnd";
import { withFontOfPlace } from "./input/pastedFont";
import { withLookOfPlace } from "./input/pastedLook";
import { withOwnNotes } from "./input/pastedNotes";
import { withLinesForRules } from "./input/pastedRules";
import { copyAsPlainText } from "./input/plainTextOf";
import { handleBeforeInput, handleKeyPress } from "./input/typeText";
import { copyWholeParagraphs, handleCut, pasteWholeParagraphs } from "./input/wholeParagraphs";
import { withEmphasisOnly } from "./input/withEmphasisOnly";
import { currentMarks } from "./marks/currentMarks";
import { copyWholeRows, pasteWholeRows } from "./tables/wholeRows";
import { withWholeTables } from "./tables/withWholeTables";

/** What every editing view needs beside its plug-ins. */
export const editingProps: Partial<DirectEditorProps> = {
  clipboardParser,
  clipboardSerializer: createClipboardSerializer(),
  clipboardTextSerializer: ({ content }) => copyAsPlainText(content, "\n"),
  transformCopied: fitCopied,
  transformPastedHTML: readPastedHtml,
  transformPasted: fitPasted,
  handleKeyPress,
  handleTextInput: storeCurrentMarks,
  handlePaste: (view, _event, slice) =>
    pasteWholeRows(view, slice) || pasteWholeParagraphs(view, slice),
  handleDOMEvents: {
    beforeinput: handleBeforeInput,
    cut: handleCut,
  },
};

/** What is copied, with all of a paragraph or row that is selected from its start to its end. */
export function fitCopied(slice: Slice, view: EditorView): Slice {
  return copyWholeRows(copyWholeParagraphs(slice, view), view);
}

/** What was copied here keeps its looks, other text only its emphasis. */
export function readPastedHtml(html: string): string {
  return isCopiedText(html) ? withNoteNumbers(html) : withEmphasisOnly(html);
}

/** What is pasted, as it fits into the text. */
export function fitPasted(slice: Slice, view: EditorView): Slice {
  return [
    withoutRepeatedBookmarks,
    withoutRepeatedComments,
    withOwnNotes,
    withLookOfPlace,
    withEndOfPlace,
    withFontOfPlace,
    withWholeTables,
    withLinesForRules,
  ].reduce((pasted, transform) => transform(pasted, view), slice);
}

/** The toolkit would go by the text beside the caret alone. Leaves the typed text itself to others. */
function storeCurrentMarks({ state, dispatch }: EditorView): false {
  const { empty, $from } = state.selection;
  const marks = currentMarks(state);
  if (empty && !state.storedMarks && !Mark.sameSet(marks, $from.marks())) {
    dispatch(state.tr.setStoredMarks(marks));
  }
  return false;
}
