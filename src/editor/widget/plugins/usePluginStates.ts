import type { EditorView } from "prosemirror-view";
import { useEffect, useState } from "react";
import type { EditorPlugin } from "./EditorPlugin";
import { PluginLifecycleManager } from "./PluginLifecycleManager";

/** Begins and ends the plug-ins with the editing view, and tells them of every change in it. */
export function usePluginStates(
  plugins: readonly EditorPlugin[],
  editorView: EditorView | undefined,
) {
  const [manager] = useState(() => new PluginLifecycleManager());
  useEffect(() => {
    if (!editorView) return;
    manager.initialize(plugins, editorView);
    return () => manager.destroy();
  }, [manager, plugins, editorView]);
  useEffect(
    () => (editorView ? followView(editorView, manager) : undefined),
    [manager, editorView],
  );
  return manager;
}

/** Gives back the function that ends it, and leaves the view as it was. */
function followView(view: EditorView, manager: PluginLifecycleManager): () => void {
  const refresh = () => {
    if (!view.isDestroyed) manager.updateStates(view);
  };
  let frame = 0;
  const refreshSoon = () => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(refresh);
  };

  refresh();
  const listeners = new AbortController();
  const { signal } = listeners;
  view.dom.addEventListener("input", refreshSoon, { signal });
  view.dom.addEventListener("focus", refresh, { signal });
  view.dom.addEventListener("click", refresh, { signal });
  const { dispatch } = view;
  view.dispatch = (transaction) => {
    dispatch(transaction);
    refreshSoon();
  };
  return () => {
    listeners.abort();
    cancelAnimationFrame(frame);
    view.dispatch = dispatch;
  };
}
