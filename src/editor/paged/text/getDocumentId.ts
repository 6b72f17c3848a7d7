import type { Document } from "../../../model/document";

/**
 * Documents with the same id are versions of one and the same. All that come from files are: an
 * editor keeps its text from mount to unmount, and another book needs another editor.
 */
export function getDocumentId(document: Document | null): string {
  if (!document) return "empty";
  const { created = "", modified = "", title = "" } = document.package.properties ?? {};
  return [created, modified, title].join("-");
}
