/*
 * Shows and switches the suggestion mode, which lives in the editor's state. The component keeps a
 * copy for drawing, read when the view changes and after each click.
 */
import type { EditorView } from "prosemirror-view";
import { useEffect, useState } from "react";
import {
  isSuggestionModeActive,
  toggleSuggestionMode,
} from "../../editor/state/changes/suggestionMode";
import { ToolbarButton } from "../../ui/toolbar/ToolbarButton";
import { TrackIcon } from "./toolbarIcons";

interface TrackChangesButtonProps {
  editorView: EditorView | undefined;
}

/** Says whether what is written from now on is a suggestion. */
export function TrackChangesButton({ editorView }: TrackChangesButtonProps) {
  const [active, setActive] = useState(false);
  // Without a view the button is drawn as off.
  const readMode = () => setActive(editorView ? isSuggestionModeActive(editorView.state) : false);
  useEffect(readMode, [editorView]);
  const toggle = () => {
    if (!editorView) return;
    // ProseMirror binds `dispatch` to its view, so it can be passed on its own.
    toggleSuggestionMode(editorView.state, editorView.dispatch);
    // `editorView.state` is read again here, because the dispatch has replaced the state that was
    // passed in above.
    readMode();
  };
  return (
    <ToolbarButton
      active={active}
      title={
        active
          ? "Track changes on — click to stop tracking"
          : "Track changes — mark edits as suggestions"
      }
      ariaLabel="Toggle track changes"
      onClick={toggle}
    >
      <TrackIcon />
    </ToolbarButton>
  );
}
