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
 * A fresh editing state with nothing to undo; one empty paragraph when there is no document. `getStyles` gives
 * those of the moment, where the book can get others.
 */
export const createInitialState = (
  { document, styles, extensionManager, externalPlugins = [] }: EditingSource,
  getStyles = () => styles,
): EditorState =>
  EditorState.create({
    doc: document ? toProseDoc(document, { styles }) : createEmptyDoc(),
    // The first plug-in that takes an event ends it.
    plugins: [
      ...externalPlugins,
      ...(extensionManager?.getPlugins() ?? []),
      ...(styles ? [paragraphStylesPlugin(getStyles)] : []),
    ],
  });
