import { closeHistory } from "prosemirror-history";
import type { EditorView } from "prosemirror-view";
import { createContext, useContext } from "react";
import { DocumentAgent } from "../../docx/agent/DocumentAgent";
import type { Document } from "../../model/document";
import type { RenderedDomContext } from "../paged/geometry/RenderedDomContext";
import type { PagedEditorHandle } from "../paged/pipeline/PagedEditorHandle";
import { fromProseDoc } from "../state/convert/fromProseDoc";
import { Subscribable } from "../state/history/Subscribable";
import type { DocumentHistory } from "../state/history/useDocumentHistory";
import { Review } from "./comments/Review";
import type { DocxEditorProps } from "./DocxEditorProps";
import { HeaderFooterEditing } from "./headerFooter/HeaderFooterEditing";
import { SelectionWatch } from "./selection/SelectionWatch";

/**
 * What the parts of the widget share while one document is open; another document gets another one.
 * It stays the same object all the time, and everything in it is what holds at the moment: read it
 * when it is needed, keep nothing of it.
 */
export class OpenDocument {
  /** Those of the widget. */
  props: DocxEditorProps = {};
  zoom = 1;
  pagedEditor: PagedEditorHandle | null = null;
  /** The positioned element around the pages, in which everything stands that scrolls with them. */
  contentElement: HTMLElement | null = null;
  /** Holds a new context after every painting of the pages. */
  readonly painting = new Painting();
  readonly selection = new SelectionWatch(this);
  readonly headerFooter = new HeaderFooterEditing(this);
  readonly review = new Review(this);

  private agent: DocumentAgent | null = null;

  constructor(readonly history: DocumentHistory) {}

  // What the pages report. These keep their identity, since new callbacks would draw the pages again.

  attachPagedEditor = (pagedEditor: PagedEditorHandle | null) => {
    this.pagedEditor = pagedEditor;
  };

  attachContent = (element: HTMLElement | null) => {
    this.contentElement = element;
  };

  reportView = () => {
    const view = this.getBodyView();
    if (view) this.props.onEditorViewReady?.(view);
  };

  reportPainting = (context: RenderedDomContext) => {
    this.painting.show(context);
    this.props.onRenderedDomContextReady?.(context);
  };

  /** As last reported. The text trails what is typed by a moment. */
  getDocument = (): Document => this.history.getState();

  /** Whether all of it has been read, and not only the first pages. */
  get isWhole(): boolean {
    return !this.getDocument().isBeginning;
  }

  /** With the text as it is now, or with another one that was made from it. */
  getNewestDocument = (text = this.getBodyView()?.state.doc): Document => {
    return text ? fromProseDoc(text, this.getDocument()) : this.getDocument();
  };

  /** One for each version of the document. */
  getAgent = (): DocumentAgent => {
    const document = this.getDocument();
    if (this.agent?.getDocument() !== document) this.agent = new DocumentAgent(document);
    return this.agent;
  };

  /** Takes over a change, which can be undone, and tells the host of it. */
  handleDocumentChange = (document: Document) => {
    this.history.push(document);
    this.props.onChange?.(document);
  };

  /** To be called before a change of the pages: it is undone by itself, between the words before and after. */
  beginStep(): void {
    this.history.push(this.getNewestDocument());
    const view = this.getBodyView();
    view?.dispatch(closeHistory(view.state.tr));
  }

  getBodyView = (): EditorView | null => this.pagedEditor?.getView() ?? null;

  /** The view in which the author writes: that of the header or footer while one is open. */
  getActiveEditorView = (): EditorView | null =>
    this.headerFooter.editor?.getView() ?? this.getBodyView();

  /** Gives the keyboard back to the text. */
  focusActiveEditor = () => {
    (this.headerFooter.editor ?? this.pagedEditor)?.focus();
  };
}

/** The newest context of the painted pages, null before the first painting. */
export class Painting extends Subscribable<RenderedDomContext | null> {
  constructor() {
    super(null);
  }

  show(context: RenderedDomContext): void {
    if (context !== this.snapshot) this.setSnapshot(context);
  }
}

export const OpenDocumentContext = createContext<OpenDocument | null>(null);

/** For whatever the editor shows around the pages. */
export function useOpenDocument(): OpenDocument {
  const openDocument = useContext(OpenDocumentContext);
  if (!openDocument)
    throw new Error("useOpenDocument needs a DocxEditor with a document around it");
  return openDocument;
}
