import type { EditorView } from "prosemirror-view";
import { useCallback, useEffect } from "react";
import { pasteFromClipboard } from "../../editor/paged/text/pasteFromClipboard";
import { copyAsPlainText } from "../../editor/schema/input/plainTextOf";
import { cutSelection } from "../../editor/schema/input/wholeParagraphs";
import { clipboardHistoryService } from "../extras/clipboard/clipboardHistoryService";

/**
 * Text from elsewhere is pasted without its looks, but with its emphasis, and what is copied goes into the history if the
 * author wants one. Gives back what to call with texts that the editor copies by itself.
 */
export function useClipboard(view: EditorView | undefined, hasHistory: boolean) {
  const recordCopy = useCallback(
    (text: string) => {
      if (hasHistory) clipboardHistoryService.addEntry(text);
    },
    [hasHistory],
  );
  useEffect(() => (view ? takeClipboard(view, recordCopy) : undefined), [view, recordCopy]);
  return recordCopy;
}

function takeClipboard(view: EditorView, recordCopy: (text: string) => void): () => void {
  const copy = (event: ClipboardEvent) => {
    const text = copySelection(view, event);
    if (text !== null) recordCopy(text);
    return text !== null;
  };
  const cut = (event: ClipboardEvent) => {
    if (view.editable && copy(event)) view.dispatch(cutSelection(view.state));
  };
  const listeners = new AbortController();
  // Before the toolkit, which leaves alone what has been prevented.
  const options = { capture: true, signal: listeners.signal };
  view.dom.addEventListener("copy", copy, options);
  view.dom.addEventListener("cut", cut, options);
  view.dom.addEventListener("paste", (event) => pasteText(view, event), options);
  return () => listeners.abort();
}

/** The plain text that is in the clipboard now, or null when nothing is selected. */
function copySelection(view: EditorView, event: ClipboardEvent): string | null {
  const { selection } = view.state;
  if (selection.empty || !event.clipboardData) return null;
  const slice = selection.content();
  const text = copyAsPlainText(slice.content, "\n\n");
  event.preventDefault();
  event.clipboardData.setData("text/plain", text);
  event.clipboardData.setData("text/html", view.serializeForClipboard(slice).dom.innerHTML);
  return text;
}

/** A picture without any text is left to the editor. */
function pasteText(view: EditorView, event: ClipboardEvent): void {
  const text = event.clipboardData?.getData("text/plain");
  if (!text || !view.editable) return;
  event.preventDefault();
  pasteFromClipboard(view, { html: event.clipboardData?.getData("text/html") ?? "", text });
}
