import type { Document } from "../model/document";
import type { ParseWorkerMessage, ParseWorkerRequest } from "../model/parseDocx.worker";

interface ReadingCallbacks {
  /** Called first with the text alone, so that it can be shown, and then with the whole document. */
  onDocument: (document: Document) => void;
  onError: (message: string) => void;
}

/** Reads a DOCX beside the page, which stays usable. Gives back the function that stops it. */
export function readBook(file: File, { onDocument, onError }: ReadingCallbacks): () => void {
  const worker = new Worker(new URL("../model/parseDocx.worker.ts", import.meta.url), {
    type: "module",
  });
  worker.onmessage = ({ data }: MessageEvent<ParseWorkerMessage>) => {
    if (data.type === "phase1") onDocument(data.partialDoc);
    if (data.type === "complete") onDocument(data.doc);
    if (data.type === "error") onError(data.message);
    if (data.type === "complete" || data.type === "error") worker.terminate();
  };
  worker.onerror = ({ message }) => onError(message);
  const request: ParseWorkerRequest = { buffer: file };
  worker.postMessage(request);
  return () => worker.terminate();
}
