import type { DirectEditorProps, EditorView } from "prosemirror-view";
import { clipboardParser, clipboardSerializer } from "./clipboard";
import { rememberedMarks } from "./currentMarks";
import { withoutRepeatedBookmarks } from "./pastedBookmarks";

/** What every editing view needs beside its plug-ins. */
export const editingProps: Partial<DirectEditorProps> = {
  clipboardParser,
  clipboardSerializer,
  transformPasted: withoutRepeatedBookmarks,
  handleTextInput: storeRememberedMarks,
  handleDOMEvents: { compositionstart: storeRememberedMarks },
};

/** The first text of an empty heading looks like a heading. Leaves the text itself to others. */
function storeRememberedMarks({ state, dispatch }: EditorView): false {
  const marks = state.storedMarks ? null : rememberedMarks(state);
  if (marks?.length) dispatch(state.tr.setStoredMarks(marks));
  return false;
}
