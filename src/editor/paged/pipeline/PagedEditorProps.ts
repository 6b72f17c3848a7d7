import type { Plugin } from "prosemirror-state";
import type { CSSProperties, ReactNode, Ref, RefObject } from "react";
import type { Document, HeaderFooter } from "../../../model/document";
import type { SectionProperties } from "../../../model/section";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import type { Theme } from "../../../model/theme";
import type { ExtensionManager } from "../../schema/extensionManager";
import type { RenderedDomContext } from "../geometry/RenderedDomContext";
import type { CursorEffectsConfig } from "./cursorEffectsConfig";
import type { PagedEditorHandle } from "./PagedEditorHandle";

export type CaretShape = "line" | "box";
export type HeaderFooterArea = "header" | "footer";

export interface PagedEditorProps {
  /** Read when the editor is mounted. Later ones only give the parts that are not being edited. */
  document: Document | null;
  styles?: StyleDefinitions;
  theme?: Theme | null;
  sectionProperties?: SectionProperties | null;
  headerContent?: HeaderFooter | null;
  footerContent?: HeaderFooter | null;
  readOnly?: boolean;
  /** Pixels between the pages. */
  pageGap?: number;
  zoom?: number;
  externalPlugins?: readonly Plugin[];
  extensionManager?: ExtensionManager;
  /** Raised after a pause in writing. */
  onDocumentChange?: (document: Document) => void;
  /** Can come again for the same selection. */
  onSelectionChange?: (from: number, to: number) => void;
  /** Raised when the editor is mounted, and again whenever the layout or what it is made from is new. */
  onReady?: (handle: PagedEditorHandle) => void;
  /** Raised after every layout; a new context says that the pages have been painted again. */
  onRenderedDomContextReady?: (context: RenderedDomContext) => void;
  onLayoutChange?: (pageCount: number) => void;
  onHeaderFooterDoubleClick?: (area: HeaderFooterArea, painted: HTMLElement) => void;
  /** A press on the page while its header or footer is edited. */
  onBodyClick?: () => void;
  /** Only raised by the context menu. */
  onCopy?: (text: string) => void;
  onCut?: (text: string) => void;
  /** What is being edited in place of the text. */
  hfEditMode?: HeaderFooterArea | null;
  className?: string;
  style?: CSSProperties;
  /** Makes room for the sidebar. */
  commentsSidebarOpen?: boolean;
  /** Drawn over the pages, and scaled with them. */
  pluginOverlays?: ReactNode;
  /** Drawn beside the pages. */
  sidebarOverlay?: ReactNode;
  /** Drawn at the top left corner. */
  leftOverlay?: ReactNode;
  /** Receives the root element. */
  scrollContainerRef?: Ref<HTMLDivElement>;
  /** The host's element that scrolls the pages, when it is not the root. */
  editorScrollContainerRef?: RefObject<HTMLElement | null>;
  cursorEffectsConfig?: CursorEffectsConfig | null;
  caretShape?: CaretShape;
}
