import type { Node } from "prosemirror-model";
import type { Plugin } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { ReactNode } from "react";
import type { RenderedDomContext } from "../../paged/geometry/RenderedDomContext";

/** What extends the editor: any of editing plug-ins, a state, a panel and an overlay on the pages. */
export interface EditorPlugin<State = unknown> {
  /** Unique in a list, in lower kebab case. */
  id: string;
  /** Shown to the author. */
  name: string;
  editingPlugins?: readonly Plugin[];
  panelConfig?: Partial<PanelConfig>;
  // Methods, so that plug-ins with different states fit into one list.
  /** A component. */
  Panel?(props: PluginPanelProps<State>): ReactNode;
  /** Gives the first state, again whenever the editing view or the list of plug-ins is another. */
  initialize?(view: EditorView): State;
  /** Called after every change, once a frame at most. Undefined leaves the state as it is. */
  onStateChange?(view: EditorView): State | undefined;
  /** Made again after every painting, and after every new state. */
  renderOverlay?(
    context: RenderedDomContext,
    state: State | undefined,
    view: EditorView | undefined,
  ): ReactNode;
  destroy?(): void;
  /** CSS that stands in the page as long as the plug-in is on. */
  styles?: string;
}

/** Sizes are pixels: the width of a panel at the side, the height of one at the bottom. */
export interface PanelConfig {
  position: "left" | "right" | "bottom";
  defaultSize: number;
  minSize: number;
  maxSize: number;
  resizable: boolean;
  collapsible: boolean;
  defaultCollapsed: boolean;
}

export interface PluginPanelProps<State = unknown> {
  /** Absent until the document is laid out. */
  editorView: EditorView | undefined;
  doc: Node | null;
  /** Puts the caret there and shows it. */
  scrollToPosition: (pos: number) => void;
  selectRange: (from: number, to: number) => void;
  pluginState: State | undefined;
  /** Pixels; the height of a panel at the bottom. */
  panelWidth: number;
  /** Null until the pages are painted. */
  renderedDomContext: RenderedDomContext | null;
}
