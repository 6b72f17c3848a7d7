import type { Document } from "../../../model/document";
import { type HistoryOptions, useHistory } from "./useHistory";

/** The versions of a document. They share every record that is the same in both. */
export const useDocumentHistory = <Version extends Document | null>(
  initialDocument: Version,
  options?: Omit<HistoryOptions<Version>, "isEqual">,
) => useHistory<Version>(initialDocument, { ...options, isEqual: isSameVersion });

export type DocumentHistory = ReturnType<typeof useDocumentHistory<Document>>;

/** Only the text and the headers and footers make a version. */
export function isSameVersion(a: Document | null, b: Document | null): boolean {
  const [before, after] = [a?.package, b?.package];
  return (
    before?.headers === after?.headers &&
    before?.footers === after?.footers &&
    isSame(before?.document, after?.document)
  );
}

/** Runs at every pause in typing, and so does not look into what both share. */
function isSame(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, index) => isSame(item, b[index]));
  }
  if (!a || !b || typeof a !== "object" || typeof b !== "object") return false;
  const [fieldsOfA, fieldsOfB]: [Fields, Fields] = [{ ...a }, { ...b }];
  return Object.keys({ ...a, ...b }).every((name) => isSame(fieldsOfA[name], fieldsOfB[name]));
}

type Fields = Readonly<Record<string, unknown>>;
