import { plainTextOf } from "../../schema/input/plainTextOf";
import type { PagedView } from "../pipeline/PagedView";
import { insertPlainText } from "../text/insertPlainText";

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

  const deleteSelection = () => {
    const current = editing.getState();
    // The author may have gone on writing while the clipboard was busy.
    if (!current || current.doc !== state.doc || !current.selection.eq(state.selection)) return;
    if (!current.selection.empty) editing.dispatch(current.tr.deleteSelection().scrollIntoView());
  };
  switch (command) {
    case "selectAll":
      editing.setSelection(0, state.doc.content.size);
      return;
    case "delete":
      deleteSelection();
      return;
    case "paste": {
      const text = await readClipboard();
      const current = editing.getState();
      if (text && current) editing.dispatch(insertPlainText(current, text));
      return;
    }
    case "copy":
    case "cut": {
      const { from, to } = state.selection;
      const text = state.doc.textBetween(from, to, "\n", plainTextOf);
      if (!text) return;
      await writeClipboard(text);
      if (command === "copy") {
        props.onCopy?.(text);
      } else {
        props.onCut?.(text);
        deleteSelection();
      }
    }
  }
}

// The browser refuses both when the author has not allowed them. The host still gets the text.

async function readClipboard(): Promise<string> {
  try {
    return await navigator.clipboard.readText();
  } catch {
    return "";
  }
}

async function writeClipboard(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
  } catch {}
}
