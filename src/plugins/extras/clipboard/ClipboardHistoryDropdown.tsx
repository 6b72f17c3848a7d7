/*
 * Joins a toolbar button to a floating window with the clipboard history. Two things are kept
 * apart: whether the window is open, which is local state, and whether history is on, which
 * belongs to the parent and changes only through `onToggle`.
 */
import type { EditorView } from "prosemirror-view";
import { useState } from "react";
import { FloatingWindow } from "../../../ui/FloatingWindow";
import { Switch } from "../../../ui/Switch";
import { Tooltip } from "../../../ui/Tooltip";
import { ToolbarButton } from "../../../ui/toolbar/ToolbarButton";
import { ClipboardIcon } from "../toolbarIcons";
import { ClipboardHistoryPanel } from "./ClipboardHistoryPanel";

interface ClipboardHistoryDropdownProps {
  editorView: EditorView | undefined;
  clipboardHistoryEnabled: boolean;
  onToggle: () => void;
}

/** The button in the toolbar, and the window that it opens and closes. */
export function ClipboardHistoryDropdown(props: ClipboardHistoryDropdownProps) {
  const { editorView, clipboardHistoryEnabled: isOn, onToggle } = props;
  const [isOpen, setOpen] = useState(false);
  // The button works while the history is off too, since the switch that turns it on is in the
  // window's header. Closing takes the panel out of the tree, so a question that was open in it,
  // such as the one before clearing, is gone when the window opens again.
  return (
    <>
      <ToolbarButton
        title={`Clipboard History${isOn ? "" : " (off)"}`}
        ariaLabel="Toggle Clipboard History panel"
        expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <ClipboardIcon />
      </ToolbarButton>
      {isOpen && (
        <FloatingWindow
          className="ui-window--lists"
          icon={<ClipboardIcon size={18} />}
          title="Clipboard History"
          headerActions={
            <Tooltip content={`Turn ${isOn ? "off" : "on"} Clipboard History`}>
              <Switch aria-label="Clipboard History" checked={isOn} onChange={onToggle} />
            </Tooltip>
          }
          closeLabel="Close Clipboard History panel"
          onClose={() => setOpen(false)}
        >
          <ClipboardHistoryPanel editorView={editorView} enabled={isOn} />
        </FloatingWindow>
      )}
    </>
  );
}
