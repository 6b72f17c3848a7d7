import type { Document } from "../../../model/document";
import { formattingEquals } from "../../../model/formattingEquals";

/** Whether two versions of a document have the same page setup, headers and footers. */
export const hasSamePages = (a: Document, b: Document): boolean =>
  formattingEquals(setupOf(a), setupOf(b));

const setupOf = ({ package: { headers, footers, document } }: Document) => [
  [...(headers ?? [])],
  [...(footers ?? [])],
  document.finalSectionProperties,
];
