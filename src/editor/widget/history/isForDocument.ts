import type { EditorView } from "prosemirror-view";
import { isSilenced } from "../../../ui/useModal";

const TEXT_FIELDS = "input, textarea, select, [contenteditable]";
/** Its fields hold what is looked for, and undo is for the document there as well. */
const FIND_PANEL_CLASS = "docx-find-replace-dialog";

/** Whether a key that is pressed anywhere on the page means the text, and not a field elsewhere. */
export function isForDocument({ target }: KeyboardEvent, bodyView: EditorView): boolean {
  if (isSilenced(bodyView.dom)) return false;
  if (!(target instanceof Element)) return true;
  return (
    bodyView.dom.contains(target) ||
    !target.closest(TEXT_FIELDS) ||
    target.closest(`.${FIND_PANEL_CLASS}`) !== null
  );
}
