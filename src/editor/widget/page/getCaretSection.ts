import type { SectionProperties } from "../../../model/section";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import type { OpenDocument } from "../OpenDocument";

/** The page setup where the caret is. */
export function getCaretSection(openDocument: OpenDocument): SectionProperties | undefined {
  const { sections = [], finalSectionProperties } = openDocument.getDocument().package.document;
  const { doc, selection } = openDocument.getBodyView()?.state ?? {};
  if (!doc || !selection || sections.length < 2) return finalSectionProperties;
  // A section is described by its last paragraph, the last one by the document.
  for (let index = selection.$from.index(0); index < doc.childCount; index++) {
    const block = doc.child(index);
    const section = block.attrs.sectionProperties && paragraphAttrs(block).sectionProperties;
    if (section) return section;
  }
  return finalSectionProperties;
}
