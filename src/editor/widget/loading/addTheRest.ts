import type { Document } from "../../../model/document";

/**
 * A document is shown as soon as its text is read. That text stays, since the author may have written
 * on it already; the whole document adds headers, footers, notes and comments.
 */
export const addTheRest = (shown: Document, whole: Document): Document => ({
  ...whole,
  ...shown,
  package: {
    ...whole.package,
    ...shown.package,
    document: { ...whole.package.document, ...shown.package.document },
  },
});
