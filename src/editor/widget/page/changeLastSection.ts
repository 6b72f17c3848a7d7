import type { Document } from "../../../model/document";
import type { SectionProperties } from "../../../model/section";

/** The document with another page setup in its last section, which holds for all pages shown. */
export function changeLastSection(
  document: Document,
  changes: Partial<SectionProperties>,
): Document {
  const { document: body } = document.package;
  const finalSectionProperties = { ...body.finalSectionProperties, ...changes };
  return {
    ...document,
    package: { ...document.package, document: { ...body, finalSectionProperties } },
  };
}
