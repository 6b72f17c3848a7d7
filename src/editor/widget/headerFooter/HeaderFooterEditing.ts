import type { Node } from "prosemirror-model";
import type { Document } from "../../../model/document";
import type { HeaderFooterArea } from "../../paged/pipeline/PagedEditorProps";
import { fromProseDoc } from "../../state/convert/fromProseDoc";
import type { InlineHeaderFooterEditorHandle } from "../../state/headerFooter/HeaderFooterSession";
import { Subscribable } from "../../state/history/Subscribable";
import type { OpenDocument } from "../OpenDocument";
import { showSections } from "../page/sections";
import { changeHeaderFooter, removeHeaderFooter } from "./defaultHeaderFooter";

export interface EditedArea {
  readonly area: HeaderFooterArea;
  /** The page on which it is edited, from 1. */
  readonly pageNumber: number;
}

/** Says which header or footer is being edited in place of the text; null while none is. */
export class HeaderFooterEditing extends Subscribable<EditedArea | null> {
  editor: InlineHeaderFooterEditorHandle | null = null;

  constructor(private readonly openDocument: OpenDocument) {
    super(null);
  }

  attachEditor = (editor: InlineHeaderFooterEditorHandle | null) => {
    this.editor = editor;
  };

  /** Begins where the author points. */
  edit = (area: HeaderFooterArea, painted: HTMLElement) => {
    const { openDocument } = this;
    // Until all is read, a header that the file has would be taken for a missing one.
    if (openDocument.props.readOnly || !openDocument.isWhole) return;
    const page = painted.closest<HTMLElement>(".layout-page");
    this.keepEdits();
    this.setSnapshot({ area, pageNumber: Number(page?.dataset.pageNumber) || 1 });
  };

  save = () => {
    this.keepEdits();
    this.close();
  };

  /** Who leaves the book without closing the editor first has written something all the same. */
  reportEdit = () => {
    const { props, getDocument } = this.openDocument;
    props.onChange?.(this.addEditsTo(getDocument()));
  };

  /** A click into the text ends it. */
  handleBodyClick = () => {
    const area = this.getSnapshot()?.area;
    const isChanged = this.keepEdits();
    if (area && this.editor?.getView() && !isChanged) {
      const { history, getDocument } = this.openDocument;
      history.push(changeHeaderFooter(getDocument(), area));
    }
    this.close();
  };

  remove = () => {
    this.changeDocument(removeHeaderFooter);
    this.close();
  };

  close = () => {
    this.setSnapshot(null);
    this.openDocument.pagedEditor?.focus();
  };

  /** For a save while the editor is open, which stays as it is. */
  addEditsTo(document: Document): Document {
    const area = this.getSnapshot()?.area;
    const text = this.editor?.getEditedText();
    return area && text ? writeInto(document, area, text) : document;
  }

  private keepEdits(): boolean {
    const text = this.editor?.getEditedText();
    if (!text) return false;
    this.changeDocument((document, area) => writeInto(document, area, text));
    return true;
  }

  private changeDocument(change: (document: Document, area: HeaderFooterArea) => Document): void {
    const edited = this.getSnapshot();
    const before = this.openDocument.getDocument();
    const after = edited ? change(before, edited.area) : before;
    if (after === before) return;
    const view = this.openDocument.getBodyView();
    if (view) showSections(view, after);
    this.openDocument.handleDocumentChange(after);
  }
}

/** The document with the text of its header or footer, and with the lists and styles that came with that. */
function writeInto(document: Document, area: HeaderFooterArea, text: Node): Document {
  const { document: written, ...parts } = fromProseDoc(text, document).package;
  const book = { ...document, package: { ...parts, document: document.package.document } };
  return changeHeaderFooter(book, area, written.content);
}
