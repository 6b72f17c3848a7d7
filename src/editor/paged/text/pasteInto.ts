import type { EditorView } from "prosemirror-view";

/** As if the author had pasted it by the keyboard, whatever it is. */
export function pasteInto({ dom }: EditorView, clipboardData: DataTransfer): void {
  dom.dispatchEvent(
    new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }),
  );
}
