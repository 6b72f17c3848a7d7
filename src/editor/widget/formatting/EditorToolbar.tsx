/*
 * Connects the general toolbar to the open document. The selection's snapshot decides what the
 * buttons show, `actions` carries out what they ask for, and the widget's props switch parts of
 * the toolbar on or off. Link and find buttons are added behind the standard ones, followed by
 * whatever the caller passes as children.
 */
import { Search } from "lucide-react";
import { type ReactNode, useSyncExternalStore } from "react";
import type { Document } from "../../../model/document";
import { ToolbarSeparator } from "../../../ui/toolbar/ToolbarGroup";
import { WIDGET_COMMANDS } from "../../ui/commands/widgetCommands";
import { CommandButton } from "../../ui/toolbar/CommandButton";
import { Toolbar } from "../../ui/toolbar/Toolbar";
import type { DocxEditorProps } from "../DocxEditorProps";
import { canStep } from "../history/canStep";
import { useOpenDocument } from "../OpenDocument";
import type { FormattingActions } from "./createFormattingActions";
import { useImageChooser } from "./useImageChooser";

interface EditorToolbarProps {
  document: Document;
  zoom: number;
  onZoomChange: (zoom: number) => void;
  actions: FormattingActions;
  /** Those of the widget. */
  props: DocxEditorProps;
  /** More buttons, at the right end. */
  children?: ReactNode;
}

/** The toolbar of the open document. */
export function EditorToolbar(toolbar: EditorToolbarProps) {
  const { document, zoom, onZoomChange, actions, props, children } = toolbar;
  // The document's own theme wins; the one in the widget's props is used only if the package has
  // none.
  const { theme, styles } = document.package;
  const openDocument = useOpenDocument();
  // Both functions are handed over detached from `selection`, so they must work without `this`.
  // React also needs `getSnapshot` to return the same object until something has changed, or it
  // would render again without end.
  const selection = useSyncExternalStore(
    openDocument.selection.subscribe,
    openDocument.selection.getSnapshot,
  );
  // Both parts of the result are needed: `input` is rendered inside the toolbar, and `choose`
  // answers its button for inserting an image.
  const images = useImageChooser(openDocument);
  // `actions` is spread first, so a property named below replaces an action of the same name.
  return (
    <Toolbar
      {...actions}
      currentFormatting={selection.selectionFormatting}
      imageContext={selection.pmImageContext}
      tableContext={selection.pmTableContext}
      canUndo={canStep(openDocument, "undo")}
      canRedo={canStep(openDocument, "redo")}
      disabled={props.readOnly}
      documentStyles={styles?.styles}
      theme={theme ?? props.theme}
      showPrintButton={props.showPrintButton}
      showZoomControl={props.showZoomControl}
      zoom={zoom}
      onZoomChange={onZoomChange}
      onInsertImage={images.choose}
      onRefocusEditor={openDocument.focusActiveEditor}
    >
      {images.input}
      <ToolbarSeparator />
      <CommandButton command={WIDGET_COMMANDS.insertLink} onClick={actions.openLink} />
      <CommandButton command={WIDGET_COMMANDS.find} onClick={actions.openFind}>
        <Search size={18} aria-hidden="true" />
      </CommandButton>
      {children}
    </Toolbar>
  );
}
