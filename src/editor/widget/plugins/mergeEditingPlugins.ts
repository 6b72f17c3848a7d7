import type { Plugin } from "prosemirror-state";
import type { EditorPlugin } from "./EditorPlugin";

/** The editing state admits one editing plug-in for each key: the first one counts. */
export function mergeEditingPlugins(plugins: readonly EditorPlugin[]): Plugin[] {
  const merged = new Map<unknown, Plugin>();
  for (const editingPlugin of plugins.flatMap((plugin) => plugin.editingPlugins ?? [])) {
    const key = editingPlugin.spec.key ?? editingPlugin;
    if (!merged.has(key)) merged.set(key, editingPlugin);
  }
  return [...merged.values()];
}
