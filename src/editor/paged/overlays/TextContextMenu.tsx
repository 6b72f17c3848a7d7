import "./TextContextMenu.css";
import { useEffect } from "react";
import type { TextContextCommand } from "./runTextContextCommand";

export interface TextContextMenuState {
  /** In the window. */
  x: number;
  y: number;
  hasSelection: boolean;
}

interface TextContextMenuProps extends TextContextMenuState {
  readOnly: boolean;
  onCommand: (command: TextContextCommand) => void;
  onClose: () => void;
}

interface MenuItem {
  command: TextContextCommand;
  label: string;
  shortcut?: string;
  changesText?: true;
  needsSelection?: true;
}

const ITEMS: readonly MenuItem[] = [
  { command: "cut", label: "Cut", shortcut: "Ctrl+X", changesText: true, needsSelection: true },
  { command: "copy", label: "Copy", shortcut: "Ctrl+C", needsSelection: true },
  { command: "paste", label: "Paste", shortcut: "Ctrl+V", changesText: true },
  { command: "delete", label: "Delete", changesText: true, needsSelection: true },
  { command: "selectAll", label: "Select All", shortcut: "Ctrl+A" },
];

export function TextContextMenu(props: TextContextMenuProps) {
  const { x, y, hasSelection, readOnly, onCommand, onClose } = props;
  useEffect(() => closeOnAnythingElse(onClose), [onClose]);
  return (
    <div
      className="text-context-menu"
      role="menu"
      aria-label="Text actions"
      style={{ left: x, top: y }}
      onMouseDown={(event) => event.stopPropagation()}
    >
      {ITEMS.map(({ command, label, shortcut, changesText, needsSelection }) => (
        <button
          key={command}
          type="button"
          role="menuitem"
          disabled={(changesText && readOnly) || (needsSelection && !hasSelection)}
          onClick={() => onCommand(command)}
        >
          {label}
          <kbd>{shortcut}</kbd>
        </button>
      ))}
    </div>
  );
}

/** Any key, scrolling, a press beside the menu or another window size closes it. */
function closeOnAnythingElse(onClose: () => void): () => void {
  const listeners = new AbortController();
  const { signal } = listeners;
  window.addEventListener("resize", onClose, { signal });
  window.addEventListener("scroll", onClose, { signal, capture: true });
  window.addEventListener("keydown", onClose, { signal });
  window.addEventListener("mousedown", onClose, { signal });
  return () => listeners.abort();
}
