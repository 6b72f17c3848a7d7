import type { PageSizeTwips } from "../DocxEditorHandle";
import type { OpenDocument } from "../OpenDocument";
import { changeLastSection } from "./changeLastSection";

/** US Letter, for a document that names no size. */
export const DEFAULT_PAGE_SIZE: PageSizeTwips = { width: 12240, height: 15840 };

export function getPageSize({ getDocument }: OpenDocument): PageSizeTwips {
  const { pageWidth, pageHeight } = getDocument().package.document.finalSectionProperties ?? {};
  return {
    width: pageWidth ?? DEFAULT_PAGE_SIZE.width,
    height: pageHeight ?? DEFAULT_PAGE_SIZE.height,
  };
}

export function setPageSize(open: OpenDocument, { width, height }: PageSizeTwips): void {
  if (open.props.readOnly || !open.isWhole) return;
  open.beginStep();
  const size = { pageWidth: width, pageHeight: height };
  open.handleDocumentChange(changeLastSection(open.getDocument(), size));
}
