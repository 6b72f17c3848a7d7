import { copyAsPlainText } from "../../schema/input/plainTextOf";
import { cutSelection } from "../../schema/input/wholeParagraphs";
import type { PagedView } from "../pipeline/PagedView";
import { pasteInto } from "../text/pasteInto";

declare global {
  interface Clipboard {
    /** Not known to TypeScript yet. */
    read(formats: { unsanitized: string[] }): Promise<ClipboardItems>;
  }
}

export type TextContextCommand = "cut" | "copy" | "paste" | "delete" | "selectAll";

/** Does what the author chose from the context menu. */
export async function runTextContextCommand(
  paged: PagedView,
  command: TextContextCommand,
): Promise<void> {
  const { editing, props } = paged;
  paged.focusEditing();
  const state = editing?.getState();
  if (!editing || !state) return;
  if (props.readOnly && command !== "copy" && command !== "selectAll") return;

  switch (command) {
    case "selectAll":
      editing.setSelection(0, state.doc.content.size);
      return;
    case "delete":
      if (!state.selection.empty) editing.dispatch(state.tr.deleteSelection().scrollIntoView());
      return;
    case "paste": {
      const copied = await readClipboard();
      const view = editing.getView();
      if (copied && view) pasteInto(view, copied);
      return;
    }
    case "copy":
    case "cut": {
      const text = copyAsPlainText(state.selection.content().content, "\n");
      const view = editing.getView();
      if (!text || !view) return;
      const { dom } = view.serializeForClipboard(state.selection.content());
      await writeClipboard(text, dom.innerHTML);
      if (command === "copy") {
        props.onCopy?.(text);
        return;
      }
      props.onCut?.(text);
      const current = editing.getState();
      // The author may have gone on writing while the clipboard was busy.
      if (current?.doc === state.doc && current.selection.eq(state.selection)) {
        editing.dispatch(cutSelection(current));
      }
    }
  }
}

// The browser refuses both when the author has not allowed them. The host still gets the text.

async function readClipboard(): Promise<DataTransfer | null> {
  try {
    const copied = new DataTransfer();
    // The browser would take out what word processors say of their tabs, lists and comments.
    for (const item of await navigator.clipboard.read({ unsanitized: ["text/html"] })) {
      for (const type of item.types) {
        const data = await item.getType(type);
        if (type.startsWith("text/")) copied.setData(type, await data.text());
        else copied.items.add(new File([data], "The picture", { type }));
      }
    }
    return copied;
  } catch {
    return null;
  }
}

async function writeClipboard(text: string, html: string): Promise<void> {
  try {
    await navigator.clipboard.write([
      new ClipboardItem({
        "text/plain": new Blob([text], { type: "text/plain" }),
        "text/html": new Blob([html], { type: "text/html" }),
      }),
    ]);
  } catch {}
}
