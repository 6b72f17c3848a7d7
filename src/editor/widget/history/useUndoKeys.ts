/*
 * Gives undo and redo to the document for as long as no header or footer is open. A pressed key
 * goes through `isForDocument` first, then through the key table, and ends in
 * `stepThroughHistory`. The listener is replaced when another document is opened, or when a header
 * opens or closes.
 */
import { useEffect, useSyncExternalStore } from "react";
import { handleKeys } from "../../schema/base/keyBindings";
import { WIDGET_COMMANDS } from "../../ui/commands/widgetCommands";
import type { OpenDocument } from "../OpenDocument";
import { isForDocument } from "./isForDocument";
import { stepThroughHistory } from "./stepThroughHistory";

/** Undo and redo work wherever on the page the author is, except in fields and in an open header. */
export function useUndoKeys(openDocument: OpenDocument): void {
  const { headerFooter } = openDocument;
  const isInText = useSyncExternalStore(headerFooter.subscribe, headerFooter.getSnapshot) === null;
  useEffect(() => {
    if (!isInText) return;
    const step = (direction: "undo" | "redo") => () => {
      stepThroughHistory(openDocument, direction);
      // Counts as handled even when there was nothing to undo, so the browser's own undo stays out
      // too.
      return true;
    };
    const handleUndoKey = handleKeys({
      [WIDGET_COMMANDS.undo.keys]: step("undo"),
      [WIDGET_COMMANDS.redo.keys]: step("redo"),
      "Shift-Mod-z": step("redo"),
    });
    const handleKey = (event: KeyboardEvent) => {
      const view = openDocument.getBodyView();
      if (!view || !isForDocument(event, view) || !handleUndoKey(view, event)) return;
      event.preventDefault();
      event.stopPropagation(); // the text's own undo has had its part
    };
    // Capturing comes before the handlers of the editing view, which would otherwise undo a second
    // time. Removing needs the same flag.
    document.addEventListener("keydown", handleKey, { capture: true });
    return () => document.removeEventListener("keydown", handleKey, { capture: true });
  }, [openDocument, isInText]);
}
