import type { Document } from "../../../model/document";
import type { ParseWorkerMessage, ParseWorkerRequest } from "../../../model/read/parseDocx.worker";
import { tieToSource } from "../../../model/source";
import { addTheRest } from "./addTheRest";

interface ReadingCallbacks {
  /** Called first with the text alone, so that it can be shown, and then with the whole document. */
  onDocument: (document: Document, isWhole: boolean) => void;
  onError: (message: string) => void;
}

/** The browser gives no reason when it can't load a worker. */
const CANNOT_START = "Worker parse error; reload the page, or start the program again";

/** Reads a DOCX beside the page, which stays usable. Gives back the function that stops it. */
export function readDocx(
  bytes: ArrayBuffer,
  { onDocument, onError }: ReadingCallbacks,
): () => void {
  const worker = new Worker(new URL("../../../model/read/parseDocx.worker.ts", import.meta.url), {
    type: "module",
  });
  let text: Document | undefined;
  const fail = (message: string) => {
    worker.terminate();
    onError(message || CANNOT_START);
  };
  worker.onmessage = ({ data }: MessageEvent<ParseWorkerMessage>) => {
    if (data.type === "phase1") {
      text = data.partialDoc;
      tieToSource(text);
      onDocument(text, false);
    } else if (data.type === "complete" && text) {
      worker.terminate();
      tieToSource(data.doc);
      onDocument(addTheRest(text, data.doc), true);
    } else if (data.type === "error") fail(data.message);
  };
  worker.onerror = ({ message }) => fail(message);
  // The bytes are copied: the host keeps its own.
  const request: ParseWorkerRequest = { buffer: bytes, sendsTextOnce: true };
  worker.postMessage(request);
  return () => worker.terminate();
}
