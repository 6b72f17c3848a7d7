import { redo, undo } from "prosemirror-history";
import { DOMSerializer, Fragment, type Node, Slice } from "prosemirror-model";
import { type Command, EditorState, type Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { BlockContent, Document, HeaderFooter } from "../../../model/document";
import { showPicture } from "../../../model/showPicture";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import { editingProps, fitCopied, fitPasted } from "../../schema/editingProps";
import { ExtensionManager } from "../../schema/extensionManager";
import { ComposingView } from "../../schema/input/ComposingView";
import { separateUndoStep } from "../../schema/input/undoSteps";
import { noteMarkOf } from "../../schema/marks/noteNumbers";
import { showFont } from "../../schema/marks/showFont";
import { renderImage } from "../../schema/nodes/imageNode";
import { schema } from "../../schema/schema";
import { createStarterKit } from "../../schema/starterKit";
import { withDefinitions } from "../convert/copiedDefinitions";
import { proseDocToBlocks } from "../convert/fromProseDoc";
import { paragraphStylesPlugin } from "../convert/paragraphStyles";
import { fitDefinitions } from "../convert/pastedDefinitions";
import { headerFooterToProseDoc } from "../convert/toProseDoc";
import { extractSelectionState, type SelectionState } from "../selectionState";

export interface HeaderFooterSessionProps {
  styles?: StyleDefinitions;
  /** Where pasted text finds its lists and styles. */
  document?: Document;
  /** Takes the edited text. Closing the editor is up to the owner. */
  onSave: (blocks: readonly BlockContent[]) => void;
  /** Runs with every change, long before it is saved. */
  onEdit?: () => void;
  onClose: () => void;
  onSelectionChange?: (selection: SelectionState) => void;
  /** What a field shows on the page; nothing where that is not known. */
  getFieldText?: (field: Node) => string;
}

/** What the owner of a header or footer editor can ask of it. */
export interface InlineHeaderFooterEditorHandle {
  getView: () => EditorView | null;
  focus: () => void;
  undo: () => boolean;
  redo: () => boolean;
  /** Null when nothing has been changed. */
  getEditedText: () => Node | null;
}

/** The editing view of a header or footer. */
export class HeaderFooterSession implements InlineHeaderFooterEditorHandle {
  private view: EditorView | null = null;
  private isDirty = false;
  /** Text that is pasted elsewhere, also in the text of the same book, fits itself in there. */
  private readonly copyId = String(Math.random());

  /** `props` may be replaced at any time: the newest callbacks are called. */
  constructor(public props: HeaderFooterSessionProps) {}

  /** Returns the function that ends the view; what was not saved is lost then. */
  edit(host: HTMLElement, { type, content }: HeaderFooter): () => void {
    const manager = new ExtensionManager(createStarterKit());
    manager.buildSchema();
    manager.initializeRuntime();
    const view = new ComposingView(host, {
      ...editingProps,
      state: EditorState.create({
        doc: headerFooterToProseDoc(content, { styles: this.props.styles }),
        plugins: [
          ...manager.getPlugins(),
          ...(this.props.styles ? [paragraphStylesPlugin(() => this.props.styles)] : []),
        ],
      }),
      transformCopied: (slice, copiedFrom) => {
        const { document } = this.props;
        const text = fitCopied(slice, copiedFrom);
        return document ? withDefinitions(text, document, this.copyId) : text;
      },
      transformPasted: (slice, pastedInto) => {
        const { document } = this.props;
        const { content, openStart, openEnd } = slice;
        const text = new Slice(withoutReferences(content), openStart, openEnd);
        const own = document ? fitDefinitions(text, document, this.copyId) : text;
        return fitPasted(own, pastedInto);
      },
      markViews: { fontFamily: showFont },
      nodeViews: {
        field: (node) => this.showField(node),
        image: (node) => renderImage(node, showPicture),
      },
      attributes: {
        role: "textbox",
        "aria-multiline": "true",
        "aria-label": type === "header" ? "Header" : "Footer",
        "aria-description": "Escape leads back to the text",
      },
      dispatchTransaction: (transaction) => this.apply(transaction),
    });
    this.view = view;
    this.isDirty = false;
    const frame = requestAnimationFrame(() => {
      view.focus();
      // Who opens it by keys may have the other end of the page in view.
      view.dom.scrollIntoView({ block: "nearest" });
      this.reportSelection();
    });
    return () => {
      cancelAnimationFrame(frame);
      view.destroy();
      this.view = null;
    };
  }

  /** Else the number of the page would be the one that stands in the file. */
  private showField(field: Node): { dom: HTMLElement } {
    const { type, attrs } = field;
    const displayText = this.props.getFieldText?.(field) || attrs.displayText;
    const shown = type.create({ ...attrs, displayText });
    return { dom: DOMSerializer.fromSchema(type.schema).serializeNode(shown) as HTMLElement };
  }

  private apply(transaction: Transaction): void {
    if (!this.view) return;
    separateUndoStep(transaction, this.view.state);
    this.view.updateState(this.view.state.apply(transaction));
    this.isDirty ||= transaction.docChanged;
    if (transaction.docChanged) this.props.onEdit?.();
    if (transaction.docChanged || transaction.selectionSet) this.reportSelection();
  }

  private reportSelection(): void {
    if (this.view) this.props.onSelectionChange?.(extractSelectionState(this.view.state));
  }

  saveAndClose = () => {
    const edited = this.getEditedText();
    if (edited) this.props.onSave(proseDocToBlocks(edited, this.props.styles));
    else this.props.onClose();
  };

  getEditedText = () => (this.view && this.isDirty ? this.view.state.doc : null);

  execute(command: Command): boolean {
    return this.view !== null && command(this.view.state, this.view.dispatch, this.view);
  }

  getView = () => this.view;

  focus = () => this.view?.focus();

  undo = () => this.execute(undo);

  redo = () => this.execute(redo);
}

/** Other programs refuse a book with notes or comments in a header. */
const withoutReferences = ({ content }: Fragment): Fragment =>
  Fragment.from(
    content.flatMap((node) =>
      noteMarkOf(node)
        ? []
        : node
            .copy(withoutReferences(node.content))
            .mark(schema.marks.comment.removeFromSet(node.marks)),
    ),
  );
