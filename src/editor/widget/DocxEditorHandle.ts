import type { DocumentAgent } from "../../docx/agent/DocumentAgent";
import type { Document } from "../../model/document";
import type { SectionProperties } from "../../model/section";
import type { PagedEditorHandle } from "../paged/pipeline/PagedEditorHandle";

/** What the host of an editor can do with it. Nothing is answered from a document that is gone. */
export interface DocxEditorHandle {
  /** Null until a document is there. */
  getAgent(): DocumentAgent | null;
  /** As last reported; the text trails what is typed by a moment. */
  getDocument(): Document | null;
  getEditorRef(): PagedEditorHandle | null;
  /** The DOCX with all that has been typed; null when there is none or it can't be written. */
  save(): Promise<ArrayBuffer | null>;
  /** The same for whoever stores or sends it: pictures that were there before are not moved. */
  saveAsBlob(): Promise<Blob | null>;
  setZoom(factor: number): void;
  getZoom(): number;
  focus(): void;
  /** The page of the caret, from 1. */
  getCurrentPage(): number;
  getTotalPages(): number;
  scrollToPage(pageNumber: number): void;
  openPrintPreview(): void;
  print(): void;
  getPageSize(): PageSizeTwips;
  setPageSize(widthTwips: number, heightTwips: number): void;
  /** Of the last section; says whether they were changed. It can be undone. */
  changePages(changes: Partial<SectionProperties>): boolean;
  /** Null when text is selected, or the caret is on no painted page. */
  getCursorInfo(): EditorCursorInfo | null;
}

export interface PageSizeTwips {
  width: number;
  height: number;
}

/** Where the top of the caret stands on its page, from the page's top left corner. */
export interface EditorCursorInfo {
  pageNumber: number;
  xInches: number;
  yInches: number;
}
