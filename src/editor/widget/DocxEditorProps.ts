import type { Plugin } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { CSSProperties, ReactNode } from "react";
import type { Document } from "../../model/document";
import type { Theme } from "../../model/theme";
import type { RenderedDomContext } from "../paged/geometry/RenderedDomContext";
import type { CursorEffectsConfig } from "../paged/pipeline/cursorEffectsConfig";
import type { CaretShape } from "../paged/pipeline/PagedEditorProps";
import type { SelectionState } from "../state/selectionState";
import type { PageNumberProps } from "../ui/pages/PageNumberBox";
import type { UnsentComments } from "./comments/unsentComment";

export interface DocxEditorProps {
  /** The DOCX to open. Other bytes open another document. */
  documentBuffer?: ArrayBuffer;
  /**
   * A document that has been read already; not looked at when there are bytes. Another one is another
   * book to the editor: what `onChange` reports must not come back here.
   */
  document?: Document;
  onSave?: (bytes: ArrayBuffer) => void;
  /** Signs comments and tracked changes. */
  author?: string;
  onChange?: (document: Document) => void;
  onSelectionChange?: (selection: SelectionState) => void;
  onError?: (error: Error) => void;
  /** Raised for each family. */
  onFontsLoaded?: () => void;
  /** Gives the colours of a document that has no theme. */
  theme?: Theme | null;
  showToolbar?: boolean;
  showZoomControl?: boolean;
  showPageNumbers?: boolean;
  enablePageNavigation?: boolean;
  /** Without, they stand beside the pages only while the author writes one. */
  showComments?: boolean;
  pageNumberPosition?: PageNumberProps["position"];
  /** "badge" and "pill" are looks of the plain indicator, "compact" is one of the navigator. */
  pageNumberVariant?: "default" | "minimal" | "badge" | "pill" | "compact";
  /** Not acted on, like the other props that say so: hosts may pass them. */
  showMarginGuides?: boolean;
  /** Not acted on. */
  marginGuideColor?: string;
  showRuler?: boolean;
  rulerUnit?: "inch" | "cm";
  /** Read when the editor is mounted. */
  initialZoom?: number;
  readOnly?: boolean;
  /** Stands at the end of the toolbar. */
  toolbarExtra?: ReactNode;
  className?: string;
  style?: CSSProperties;
  /** Shown as long as there is no document. */
  placeholder?: ReactNode;
  loadingIndicator?: ReactNode;
  showPrintButton?: boolean;
  /** Not acted on. */
  printOptions?: Record<string, unknown>;
  onPrint?: () => void;
  /** Raised by the context menu of the pages, like `onCut`. */
  onCopy?: (text: string) => void;
  onCut?: (text: string) => void;
  /** Not acted on. */
  onPaste?: (text: string) => void;
  /** Work in the text when they are there before the document is. */
  externalPlugins?: readonly Plugin[];
  /** Raised after every layout, with the same view as long as the document is open. */
  onEditorViewReady?: (view: EditorView) => void;
  onRenderedDomContextReady?: (context: RenderedDomContext) => void;
  /** Drawn over the pages, and scaled with them. */
  pluginOverlays?: ReactNode;
  /** Where a comment is kept until it is sent. Read while a document opens, and then written. */
  unsentComments?: UnsentComments;
  /** Lets the author make a story object of the selected words. */
  onAddObject?: AddObject;
  cursorEffectsConfig?: CursorEffectsConfig | null;
  caretShape?: CaretShape;
}

/** Fails with an error whose message is shown to the author. */
export type AddObject = (
  name: string,
  type: "Character" | "Location",
  description: string,
  role: string,
) => Promise<void>;
