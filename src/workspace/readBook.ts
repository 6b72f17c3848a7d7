import type { Document } from "../model/document";
import type { ParseWorkerMessage, ParseWorkerRequest } from "../model/read/parseDocx.worker";
import { tieToSource } from "../model/source";

interface ReadingCallbacks {
  /** Called first with the text alone, so that it can be shown, and then with the whole document. */
  onDocument: (document: Document) => void;
  onError: (message: string) => void;
}

/** Reads a DOCX beside the page, which stays usable. Gives back the function that stops it. */
export function readBook(file: File, { onDocument, onError }: ReadingCallbacks): () => void {
  const worker = new Worker(new URL("../model/read/parseDocx.worker.ts", import.meta.url), {
    type: "module",
  });
  let shown: Document | undefined;
  const show = (document: Document) => {
    tieToSource(document);
    shown = document;
    onDocument(document);
  };
  worker.onmessage = ({ data }: MessageEvent<ParseWorkerMessage>) => {
    if (data.type === "phase1") show(data.partialDoc);
    if (data.type === "complete") show(shown ? addTheRest(shown, data.doc) : data.doc);
    if (data.type === "error") onError(data.message);
    if (data.type === "complete" || data.type === "error") worker.terminate();
  };
  worker.onerror = ({ message }) => onError(message);
  const request: ParseWorkerRequest = { buffer: file };
  worker.postMessage(request);
  return () => worker.terminate();
}

/**
 * The worker sends the text twice. What has been shown stays, since the author may have written on it
 * already; the whole document adds headers, footers, notes and comments.
 */
const addTheRest = (shown: Document, whole: Document): Document => ({
  ...whole,
  ...shown,
  package: {
    ...whole.package,
    ...shown.package,
    document: { ...whole.package.document, ...shown.package.document },
  },
});
