/*
 * Shows the menu for the text and closes it when the author goes back to typing or resizes the
 * window. The fixed commands are listed in a table whose flags decide what is disabled, and the
 * caller's further entries follow them. A chosen command is only reported through `onCommand`;
 * carrying it out is left to the caller.
 */
import { useEffect } from "react";
import { ContextMenu } from "../../../ui/menu/ContextMenu";
import type { MenuEntry } from "../../../ui/menu/Menu";
import { describeShortcut } from "../../../ui/shortcuts";
import type { TextContextCommand } from "./runTextContextCommand";

export interface TextContextMenuState {
  /** In the window. */
  x: number;
  y: number;
  hasSelection: boolean;
  /**
   * True when the menu was opened by a key. Otherwise the focus can stay in the text, and typing
   * there closes the menu.
   */
  takesFocus: boolean;
  /** What can be done there besides. */
  more: readonly MenuEntry[];
}

interface TextContextMenuProps extends TextContextMenuState {
  readOnly: boolean;
  onCommand: (command: TextContextCommand) => void;
  onClose: () => void;
}

interface MenuItem {
  command: TextContextCommand;
  label: string;
  keys?: string;
  changesText?: true;
  needsSelection?: true;
}

/**
 * An absent flag means no restriction. In a document that is only read, with text selected, Copy
 * and Select All remain enabled; without a selection, only Select All does.
 */
const ITEMS: readonly MenuItem[] = [
  { command: "cut", label: "Cut", keys: "Mod-x", changesText: true, needsSelection: true },
  { command: "copy", label: "Copy", keys: "Mod-c", needsSelection: true },
  { command: "paste", label: "Paste", keys: "Mod-v", changesText: true },
  { command: "delete", label: "Delete", changesText: true, needsSelection: true },
  { command: "selectAll", label: "Select All", keys: "Mod-a" },
];

export function TextContextMenu(props: TextContextMenuProps) {
  const { x, y, hasSelection, takesFocus, more, readOnly, onCommand, onClose } = props;
  // `onClose` should keep its identity between renders, or the listeners are removed and added
  // again each time it changes.
  useEffect(() => closeOnKeys(onClose), [onClose]);
  return (
    <ContextMenu
      x={x}
      y={y}
      label="Text actions"
      items={[
        ...ITEMS.map(({ command, label, keys, changesText, needsSelection }) => ({
          label,
          shortcut: keys && describeShortcut(keys),
          disabled: (changesText && readOnly) || (needsSelection && !hasSelection),
          onClick: () => onCommand(command),
        })),
        ...more,
      ]}
      onClose={onClose}
      takesFocus={takesFocus}
    />
  );
}

/** A key that is for the text, where the caret has stayed. Another window size moves the text away. */
function closeOnKeys(onClose: () => void): () => void {
  // One signal removes both listeners when the effect is cleaned up.
  const listeners = new AbortController();
  const { signal } = listeners;
  window.addEventListener("resize", onClose, { signal });
  window.addEventListener(
    "keydown",
    ({ target }) => {
      // Keys pressed inside a menu are for moving about in it and leave it open. Any other key
      // closes it and still reaches the text, as its default is not prevented.
      if (!(target as Element).closest("[role='menu']")) onClose();
    },
    { signal },
  );
  return () => listeners.abort();
}
