import { useContext, useMemo, useState } from "react";
import { ExtensionManager } from "../schema/extensionManager";
import { createStarterKit } from "../schema/starterKit";
import { createSuggestionModePlugin } from "../state/changes/suggestionModePlugin";
import type { DocxEditorProps } from "./DocxEditorProps";
import { ErrorContext } from "./errors/ErrorProvider";
import { createPictureClipboard } from "./formatting/pictureClipboard";
import { createSizeWarning } from "./formatting/sizeWarning";
import { useOpenDocument } from "./OpenDocument";

/** What the editing view of the text is made of. It reads them when the document is opened. */
export function useEditingExtensions({ author = "User", externalPlugins }: DocxEditorProps) {
  const openDocument = useOpenDocument();
  const notices = useContext(ErrorContext);
  const [extensionManager] = useState(createExtensionManager);
  const [suggestionMode] = useState(() => createSuggestionModePlugin(false, author));
  const [pictures] = useState(() => {
    const warn = (message: string) => notices?.showWarning(message);
    return [createPictureClipboard(openDocument, warn), createSizeWarning(openDocument, warn)];
  });
  const plugins = useMemo(
    () => [suggestionMode, ...pictures, ...(externalPlugins ?? [])],
    [suggestionMode, pictures, externalPlugins],
  );
  return { extensionManager, externalPlugins: plugins };
}

/** An author who has gone astray for an hour can still go back. */
const UNDO_STEPS = 1000;

function createExtensionManager(): ExtensionManager {
  const manager = new ExtensionManager(createStarterKit({ historyDepth: UNDO_STEPS }));
  manager.buildSchema();
  manager.initializeRuntime();
  return manager;
}
