import type { SectionProperties } from "../../../model/section";
import type { PageSizeTwips } from "../DocxEditorHandle";
import type { OpenDocument } from "../OpenDocument";
import { changeLastSection } from "./changeLastSection";
import { keepWordsInView } from "./keepWordsInView";

/** US Letter, for a document that names no size. */
export const US_LETTER: PageSizeTwips = { width: 12240, height: 15840 };

export function readPageSize({ getDocument }: OpenDocument): PageSizeTwips {
  const { pageWidth, pageHeight } = getDocument().package.document.finalSectionProperties ?? {};
  return {
    width: pageWidth ?? US_LETTER.width,
    height: pageHeight ?? US_LETTER.height,
  };
}

/** Gives the pages another setup, if the document can be changed. The author stays at the same words. */
export function changePages(
  openDocument: OpenDocument,
  changes: Partial<SectionProperties>,
): boolean {
  if (openDocument.props.readOnly || !openDocument.isWhole) return false;
  openDocument.beginStep();
  keepWordsInView(openDocument);
  openDocument.handleDocumentChange(changeLastSection(openDocument.getDocument(), changes));
  return true;
}
