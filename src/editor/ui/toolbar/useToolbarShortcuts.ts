import { type RefObject, useEffect } from "react";
import { type FormatAction, formatShortcut } from "../commands/formatCommands";
import type { ToolbarProps } from "./ToolbarProps";

/** The keys for formatting, in the toolbar and wherever else it is told to listen. */
export function useToolbarShortcuts(
  toolbar: RefObject<HTMLElement | null>,
  onFormat: (action: FormatAction) => void,
  { enableShortcuts = true, editorRef }: Pick<ToolbarProps, "enableShortcuts" | "editorRef">,
): void {
  useEffect(() => {
    if (!enableShortcuts) return;
    const handleKey = (event: KeyboardEvent) => {
      const { target, defaultPrevented } = event;
      const isHere =
        target instanceof Node &&
        [toolbar, editorRef].some((place) => place?.current?.contains(target));
      // The text has bold, italic and underline itself, and twice would be never.
      const action = isHere && !defaultPrevented && formatShortcut(event);
      if (!action) return;
      event.preventDefault();
      onFormat(action);
    };
    document.addEventListener("keydown", handleKey);
    return () => document.removeEventListener("keydown", handleKey);
  }, [toolbar, editorRef, enableShortcuts, onFormat]);
}
