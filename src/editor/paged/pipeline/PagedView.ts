import type { EditorState } from "prosemirror-state";
import { Listeners } from "../../../model/Listeners";
import type { CaretPosition, SelectionRect } from "../geometry/coordinates";
import type { ImageSelectionInfo } from "../geometry/imageSelection";
import type { HiddenEditingViewHandle } from "../text/HiddenEditingViewHandle";
import { LayoutPipeline } from "./LayoutPipeline";
import { LayoutSelectionGate } from "./LayoutSelectionGate";
import type { PagedEditorProps } from "./PagedEditorProps";

/** What is drawn over the painted pages. A record never changes: a new one takes its place. */
export interface PageOverlays {
  readonly isFocused: boolean;
  /** Null while text is selected, and until a change of the text is painted. */
  readonly caretPosition: CaretPosition | null;
  readonly selectionRects: readonly SelectionRect[];
  readonly selectedImageInfo: ImageSelectionInfo | null;
  /** Counts the changes of the text. */
  readonly editSeq: number;
  /** What the last of them put in before the caret. */
  readonly insertedRange: { readonly from: number; readonly to: number } | null;
}

export const DEFAULT_PAGE_GAP = 24;

/**
 * What the parts of one paged editor share, from mount to unmount. Everything in it is what holds at
 * the moment: read it when it is needed, keep nothing of it.
 */
export class PagedView {
  props: PagedEditorProps = { document: null };
  editing: HiddenEditingViewHandle | null = null;
  /** Where the pages are painted. Its parent is the page column, which the overlays cover. */
  pagesContainer: HTMLElement | null = null;
  readonly syncCoordinator = new LayoutSelectionGate();
  /** Holds the layout that the pages show, with its blocks and measures. */
  readonly pipeline = new LayoutPipeline();
  /** Set while a picture is dragged or resized: its frame stays, whatever is selected. */
  isImageInteracting = false;
  /** Where the caret stood at the last report of the selection. */
  previousCaretPos = 0;
  /**
   * Where a line is wrapped, its end and the start of the next line are the same position. Says at
   * which of them the caret stands, as long as it is there.
   */
  caretPlace = { pos: 0, isAtLineStart: false };

  private overlays: PageOverlays = {
    isFocused: false,
    caretPosition: null,
    selectionRects: [],
    selectedImageInfo: null,
    editSeq: 0,
    insertedRange: null,
  };
  private readonly listeners = new Listeners();

  get zoom(): number {
    return this.props.zoom ?? 1;
  }

  get pageGap(): number {
    return this.props.pageGap ?? DEFAULT_PAGE_GAP;
  }

  get state(): EditorState | null {
    return this.editing?.getState() ?? null;
  }

  attachEditing = (editing: HiddenEditingViewHandle | null) => {
    this.editing = editing;
  };

  attachPages = (element: HTMLElement | null) => {
    this.pagesContainer = element;
  };

  getOverlays = () => this.overlays;

  /** Shows at once, in the frame in which it is called. */
  updateOverlays(changes: Partial<PageOverlays>): void {
    this.prepareOverlays(changes);
    this.listeners.tell();
  }

  /** For a change after which the overlays are drawn anyway before the author can see them. */
  prepareOverlays(changes: Partial<PageOverlays>): void {
    this.overlays = { ...this.overlays, ...changes };
  }

  subscribe = this.listeners.add;

  /** Gives the keyboard to the text, and shows the caret. */
  focusEditing(): void {
    if (!this.editing?.isFocused()) this.editing?.focus();
    if (!this.overlays.isFocused) this.updateOverlays({ isFocused: true });
  }
}
