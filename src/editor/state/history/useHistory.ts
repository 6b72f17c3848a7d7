/*
 * Ties one SnapshotHistory to a React component, which renders from the current snapshot and gets
 * the functions that change it. Each change notifies React, and the undo keys lead to the same
 * functions as the buttons of a caller would.
 */
import { type RefObject, useEffect, useState, useSyncExternalStore } from "react";
import { signOf } from "../../../ui/shortcuts";
import { SnapshotHistory, type SnapshotHistoryOptions } from "./SnapshotHistory";

export interface HistoryOptions<State> extends SnapshotHistoryOptions<State> {
  enableKeyboardShortcuts?: boolean;
  /** Where the keys are heard; on the whole page when absent. */
  containerRef?: RefObject<HTMLElement | null>;
}

/** The newest state of a component's data, and the way to the earlier ones. */
export function useHistory<State>(initialState: State, options: HistoryOptions<State> = {}) {
  // The history outlives renders. A later `initialState` leaves the current state alone and only
  // changes where `reset` goes by default.
  const [history] = useState(() => new SnapshotHistory(initialState));
  history.initialState = initialState;
  history.options = options;
  const { enableKeyboardShortcuts = true, containerRef } = options;
  // The container is looked up in the effect, since React fills the ref only after rendering.
  useEffect(
    () =>
      enableKeyboardShortcuts ? onUndoKeys(containerRef?.current ?? document, history) : undefined,
    [history, enableKeyboardShortcuts, containerRef],
  );

  const { push, amend, undo, redo, clear, reset } = history;
  const { getState, getUndoStack, getRedoStack, transformAll } = history;
  const { state, undoStack, redoStack } = useSyncExternalStore(
    history.subscribe,
    history.getSnapshot,
  );
  return {
    state,
    canUndo: undoStack.length > 0,
    canRedo: redoStack.length > 0,
    undoCount: undoStack.length,
    redoCount: redoStack.length,
    push,
    amend,
    undo,
    redo,
    clear,
    reset,
    getState,
    getUndoStack,
    getRedoStack,
    transformAll,
  };
}

function onUndoKeys(
  target: GlobalEventHandlers,
  { undo, redo }: Pick<SnapshotHistory<unknown>, "undo" | "redo">,
): () => void {
  const handleKey = (event: KeyboardEvent) => {
    const key = signOf(event);
    const { shiftKey, ctrlKey, metaKey } = event;
    // Shift+Z redoes just as Y does.
    const step = key === "z" && !shiftKey ? undo : key === "z" || key === "y" ? redo : null;
    if (!step || !(ctrlKey || metaKey)) return;
    // This also happens when the stack is empty, so the browser's own undo does not step in.
    event.preventDefault();
    step();
  };
  target.addEventListener("keydown", handleKey);
  return () => target.removeEventListener("keydown", handleKey);
}
