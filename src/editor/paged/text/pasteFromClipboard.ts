import type { EditorView } from "prosemirror-view";
import { insertPlainText } from "./insertPlainText";

/**
 * Puts what was copied in place of the selection. Text from a manuscript comes as it was; from elsewhere it brings
 * its emphasis, which is part of the words, but no looks.
 */
export function pasteFromClipboard(
  view: EditorView,
  { html, text }: Readonly<{ html: string; text: string }>,
): void {
  if (html) view.pasteHTML(html);
  else {
    const transaction = insertPlainText(view.state, text);
    view.dispatch(transaction.setMeta("paste", true).setMeta("uiEvent", "paste"));
  }
}
