import { useMemo, useState } from "react";
import { ExtensionManager } from "../schema/extensionManager";
import { createStarterKit } from "../schema/starterKit";
import { createSuggestionModePlugin } from "../state/changes/suggestionModePlugin";
import type { DocxEditorProps } from "./DocxEditorProps";

/** What the editing view of the text is made of. It reads them when the document is opened. */
export function useEditingExtensions({ author = "User", externalPlugins }: DocxEditorProps) {
  const [extensionManager] = useState(createExtensionManager);
  const [suggestionMode] = useState(() => createSuggestionModePlugin(false, author));
  const plugins = useMemo(
    () => [suggestionMode, ...(externalPlugins ?? [])],
    [suggestionMode, externalPlugins],
  );
  return { extensionManager, externalPlugins: plugins };
}

function createExtensionManager(): ExtensionManager {
  const manager = new ExtensionManager(createStarterKit());
  manager.buildSchema();
  manager.initializeRuntime();
  return manager;
}
