/*
 * Keeps the ids of folded panels in React state and adapts them while rendering when the list of
 * plug-ins changes.
 */
import { useState } from "react";
import type { EditorPlugin } from "./EditorPlugin";
import { getPanelConfig } from "./panelConfig";

/** The ids of the folded panels. A plug-in that comes later shows its panel. */
export function useCollapsedPanels(plugins: readonly EditorPlugin[]) {
  const [{ known, collapsed }, setPanels] = useState(() => ({
    known: plugins,
    collapsed: plugins.filter((plugin) => getPanelConfig(plugin).defaultCollapsed).map(readId),
  }));
  // Lists are compared by identity, and setting state here makes React render again at once. A
  // component that built a new array in each rendering would never come to an end.
  if (known !== plugins) {
    const before = known.map(readId);
    const added = plugins.map(readId).filter((id) => !before.includes(id));
    // The id of a plug-in that was taken away stays folded in here, and is dropped when it comes
    // back.
    setPanels({ known: plugins, collapsed: collapsed.filter((id) => !added.includes(id)) });
  }
  const toggle = (id: string) =>
    setPanels({
      known,
      collapsed: collapsed.includes(id)
        ? collapsed.filter((other) => other !== id)
        : [...collapsed, id],
    });
  return { collapsed, toggle };
}

const readId = ({ id }: EditorPlugin) => id;
