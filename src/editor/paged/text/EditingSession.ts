import { redo, undo } from "prosemirror-history";
import type { Slice } from "prosemirror-model";
import {
  type Command,
  type EditorState,
  NodeSelection,
  TextSelection,
  type Transaction,
} from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import type { EditorView } from "prosemirror-view";
import type { Document } from "../../../model/document";
import { isArrival } from "../../schema/base/arrivingText";
import { editingProps, fitCopied, fitPasted } from "../../schema/editingProps";
import { forgetWrittenText } from "../../schema/input/history";
import { isTyped } from "../../schema/input/typeText";
import { separateUndoStep } from "../../schema/input/undoSteps";
import { pasteWholeParagraphs } from "../../schema/input/wholeParagraphs";
import { pasteWholeRows } from "../../schema/tables/wholeRows";
import { withDefinitions } from "../../state/convert/copiedDefinitions";
import { convertAhead, fromProseDoc } from "../../state/convert/fromProseDoc";
import { fitDefinitions } from "../../state/convert/pastedDefinitions";
import { createInitialState, type EditingSource } from "./createInitialState";
import { DeferredView } from "./DeferredView";
import { getDocumentId } from "./getDocumentId";
import type { HiddenEditingViewHandle } from "./HiddenEditingViewHandle";
import { insertPlainText } from "./insertPlainText";
import { KeptCopy } from "./KeptCopy";
import { showNearText } from "./longText";
import { READABLE_STYLE, readableMarks } from "./readableText";

export interface EditingSessionProps extends EditingSource {
  /** Only read when the view is created. */
  readOnly?: boolean;
  onTransaction?: (transaction: Transaction, newState: EditorState) => void;
  /** Raised when the selection was set or the text changed, after `onTransaction`. */
  onSelectionChange?: (newState: EditorState) => void;
  onEditorViewReady?: (view: EditorView) => void;
  onEditorViewDestroy?: () => void;
  /** Gets every key before anything else does; true ends its handling. */
  onKeyDown?: (view: EditorView, event: KeyboardEvent) => boolean;
}

/** The editing view of one editor, from mount to unmount. */
export class EditingSession implements HiddenEditingViewHandle {
  private view: DeferredView | null = null;
  private isDestroying = false;
  /** The document whose text is being edited. */
  private documentId: string | null = null;
  /** Tells its text from that of other books in the clipboard. */
  private readonly bookId = String(Math.random());
  private readonly copy = new KeptCopy();

  /** `props` may be replaced at any time: the newest callbacks are called. */
  constructor(public props: EditingSessionProps) {}

  createView(host: HTMLElement): void {
    if (this.isDestroying) return;
    const state = this.createState();
    const isEditable = !this.props.readOnly;
    this.view = new DeferredView(host, {
      ...editingProps,
      state,
      editable: () => isEditable,
      dispatchTransaction: (transaction) => this.applyTransaction(transaction),
      handleKeyDown: (view, event) => this.props.onKeyDown?.(view, event) ?? false,
      handlePaste: (view, event, slice) =>
        pastePlainText(view, event) ||
        pasteWholeRows(view, slice) ||
        pasteWholeParagraphs(view, slice),
      ...this.copy.props,
      transformCopied: (slice, view) => {
        const copied = fitCopied(slice, view);
        this.copy.keep(copied);
        return this.changeForBook(copied, withDefinitions);
      },
      transformPasted: (slice, view) => fitPasted(this.changeForBook(slice, fitDefinitions), view),
      ...showNearText(),
      markViews: readableMarks,
      attributes: {
        style: READABLE_STYLE,
        role: "textbox",
        "aria-multiline": "true",
        "aria-label": "Manuscript",
        "aria-description": "F6 leads out of the text, the menu key to its commands",
        // The browser would only mark words that nobody sees.
        spellcheck: "false",
      },
      // Nobody sees this view: the pages scroll to their own caret.
      handleScrollToSelection: () => true,
    });
    hideFromReact(this.view.dom);
    // The browser gives the keyboard back with a selection of its own, when a dialog closes for instance.
    this.view.dom.addEventListener("focus", () => this.view?.focus());
    this.props.onEditorViewReady?.(this.view);
    this.installState(state);
  }

  /** Takes over the text of a document that is not a later version of the one being edited. */
  syncDocument(): void {
    if (this.documentId !== getDocumentId(this.props.document)) {
      this.installState(this.createState());
    }
  }

  private createState(): EditorState {
    return createInitialState(this.props, () => this.props.styles);
  }

  private installState(state: EditorState): void {
    if (!this.view || this.isDestroying) return;
    this.documentId = getDocumentId(this.props.document);
    this.copy.forget();
    this.view.updateState(state);
    this.props.onSelectionChange?.(state);
  }

  destroyView(): void {
    if (!this.view || this.isDestroying) return;
    this.isDestroying = true;
    this.props.onEditorViewDestroy?.();
    this.view.destroy();
    forgetWrittenText(this.view.state.schema);
    this.view = null;
    this.copy.forget();
    this.documentId = null;
    this.isDestroying = false;
  }

  private applyTransaction(transaction: Transaction): void {
    if (!this.view || this.isDestroying) return;
    const { doc, selection } = this.view.state;
    separateUndoStep(transaction, this.view.state);
    const newState = this.view.state.apply(transaction);
    // Plug-ins note their findings in transactions that change nothing else, also while the author types.
    const isOnlyNoted = newState.doc === doc && newState.selection === selection;
    const canWait = isOnlyNoted || isTyped(transaction) || isArrival(transaction);
    if (canWait) this.view.updateStateLater(newState);
    else this.view.updateState(newState);
    this.props.onTransaction?.(transaction, newState);
    if (transaction.selectionSet || (transaction.docChanged && !isArrival(transaction))) {
      this.props.onSelectionChange?.(newState);
    }
  }

  private changeForBook(slice: Slice, change: typeof withDefinitions): Slice {
    const document = this.getDocument();
    return document ? change(slice, document, this.bookId) : slice;
  }

  getState = () => this.view?.state ?? null;

  getView = () => this.view;

  getDocument = () => this.view && stateToDocument(this.view.state, this.props.document);

  prepareDocument = () =>
    this.view && this.props.document && convertAhead(this.view.state.doc, this.props.document);

  focus(): void {
    this.view?.focus();
  }

  blur(): void {
    if (this.isFocused()) this.view?.dom.blur();
  }

  isFocused = () => this.view?.hasFocus() ?? false;

  dispatch(transaction: Transaction): void {
    if (!this.isDestroying) this.view?.dispatch(transaction);
  }

  executeCommand(command: Command): boolean {
    const { view } = this;
    view?.finishComposing();
    return view !== null && command(view.state, view.dispatch, view);
  }

  undo = () => this.executeCommand(undo);

  redo = () => this.executeCommand(redo);

  canUndo = () => this.view !== null && undo(this.view.state);

  canRedo = () => this.view !== null && redo(this.view.state);

  setSelection(anchor: number, head = anchor): void {
    this.view?.finishComposing();
    const state = this.getState();
    if (!state) return;
    const { doc, tr } = state;
    this.dispatch(tr.setSelection(TextSelection.between(doc.resolve(anchor), doc.resolve(head))));
  }

  setNodeSelection(pos: number): void {
    this.view?.finishComposing();
    const state = this.getState();
    if (!state) return;
    const node = state.doc.nodeAt(pos);
    if (node && NodeSelection.isSelectable(node)) {
      this.dispatch(state.tr.setSelection(NodeSelection.create(state.doc, pos)));
    } else {
      this.setSelection(pos);
    }
  }

  setCellSelection(anchorCellPos: number, headCellPos: number): void {
    this.view?.finishComposing();
    const state = this.getState();
    if (!state) return;
    let selection: CellSelection;
    try {
      selection = CellSelection.create(state.doc, anchorCellPos, headCellPos);
    } catch {
      this.setSelection(anchorCellPos, headCellPos);
      return;
    }
    this.dispatch(state.tr.setSelection(selection));
  }
}

/** Text without any formatting looks like the text at the caret. What has some is left to the toolkit. */
function pastePlainText(
  { state, dispatch }: EditorView,
  { clipboardData }: ClipboardEvent,
): boolean {
  const text = clipboardData?.getData("text/plain");
  if (!text || clipboardData?.types.includes("text/html")) return false;
  dispatch(insertPlainText(state, text).setMeta("paste", true).setMeta("uiEvent", "paste"));
  return true;
}

/**
 * Before each of its commits React walks through all text of a focused editable element, to put the
 * selection back if need be: in a long book that takes longer than all else that a key press does.
 */
function hideFromReact(element: HTMLElement): void {
  Object.defineProperty(element, "contentEditable", { value: "inherit", writable: true });
}

const stateToDocument = ({ doc }: EditorState, base: Document | null) =>
  base && fromProseDoc(doc, base);
