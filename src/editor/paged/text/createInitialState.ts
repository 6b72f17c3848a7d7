import { EditorState, type Plugin } from "prosemirror-state";
import type { Document } from "../../../model/document";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import type { ExtensionManager } from "../../schema/extensionManager";
import { paragraphStylesPlugin } from "../../state/convert/paragraphStyles";
import { createEmptyDoc, toProseDoc } from "../../state/convert/toProseDoc";

export interface EditingSource {
  document: Document | null;
  styles?: StyleDefinitions;
  extensionManager?: ExtensionManager;
  externalPlugins?: readonly Plugin[];
}

/**
 * A fresh editing state with nothing to undo; one empty paragraph when there is no document. Of the styles it
 * always knows the newest.
 */
export function createInitialState(getSource: () => EditingSource): EditorState {
  const { document, styles, extensionManager, externalPlugins = [] } = getSource();
  return EditorState.create({
    doc: document ? toProseDoc(document, { styles }) : createEmptyDoc(),
    // The first plug-in that takes an event ends it.
    plugins: [
      ...externalPlugins,
      ...(extensionManager?.getPlugins() ?? []),
      ...(styles ? [paragraphStylesPlugin(() => getSource().styles)] : []),
    ],
  });
}
