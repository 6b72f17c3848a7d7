import { keydownHandler } from "prosemirror-keymap";
import type { EditorView } from "prosemirror-view";
import type { EditorCommand } from "./extension";

/**
 * The toolkit's way from keys to commands, but for one of its habits: it tries a letter with Shift again as one
 * without, so that with Caps Lock on Ctrl+Shift+A would select the whole book.
 */
export function handleKeys(bindings: Readonly<Record<string, EditorCommand>>) {
  const handle = keydownHandler(bindings);
  const withShift = Object.entries(bindings).filter(([keys]) => keys.includes("Shift-"));
  const handleShifted = keydownHandler(Object.fromEntries(withShift));
  return (view: EditorView, event: KeyboardEvent): boolean =>
    event.shiftKey && /^\p{L}$/u.test(event.key) ? handleShifted(view, event) : handle(view, event);
}
