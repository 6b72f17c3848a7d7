import { createEmptyDocx } from "../../../docx/save/createEmptyDocx";
import type { BlockContent, Document, RestOfDocument } from "../../../model/document";
import { pauseIfDue } from "../../../model/pauseIfDue";
import { findPictures, withoutPictures } from "../../../model/read/packedPictures";
import type {
  ParseWorkerMessage,
  ParseWorkerRequest,
  PracticeRequest,
  RestRequest,
} from "../../../model/read/parseDocx.worker";
import { tieRestToSource, tieToSource } from "../../../model/source";
import { addTheRest } from "./addTheRest";
import { prepareFonts } from "./prepareFonts";

interface ReadingCallbacks {
  /**
   * Of a long text this is the beginning, so that it can be shown. When it is, `onRest` brings what
   * follows.
   */
  onDocument: (document: Document) => void | Promise<void>;
  onRest: (rest: RestOfDocument) => void;
  onError: (message: string) => void;
}

/** The browser gives no reason when it can't load a worker. */
const CANNOT_START = "Worker parse error; reload the page, or start the program again";

const startWorker = () =>
  new Worker(new URL("../../../model/read/parseDocx.worker.ts", import.meta.url), {
    type: "module",
  });

/** Has started already and waits for a document. */
let spareWorker: Worker | undefined;

/** To be called while the author is still choosing: the next document is then read at once. */
export function prepareReading(): void {
  void prepareFonts();
  if (spareWorker) return;
  const worker = startWorker();
  spareWorker = worker;
  // Of one that can't start nobody would hear any more: reading starts another, and reports it.
  worker.onerror = () => {
    spareWorker = undefined;
  };
  void createEmptyDocx().then((practice) => {
    if (worker === spareWorker) worker.postMessage({ practice } satisfies PracticeRequest);
  });
}

/**
 * Reads a DOCX beside the page, which stays usable. The document keeps the bytes: nobody may change them
 * any more. Gives back the function that stops it.
 */
export function readDocx(
  bytes: ArrayBuffer,
  { onDocument, onRest, onError }: ReadingCallbacks,
): () => void {
  const worker = spareWorker ?? startWorker();
  spareWorker = undefined;
  let beginning: Document | undefined;
  let content: BlockContent[] = [];
  /** Gives a document its pictures, and the text that has come before it, if any has. */
  const complete = async (sent: Document): Promise<Document> => {
    const media = await findPictures(bytes);
    const doc = { ...sent, originalBuffer: bytes, package: { ...sent.package, media } };
    if (content.length === 0) {
      tieToSource(doc);
      return doc;
    }
    const body = { ...doc.package.document, content };
    content = [];
    const { isBeginning } = doc;
    const whole = { ...addTheRest(doc, { ...doc, body }), ...(isBeginning && { isBeginning }) };
    tieToSource(whole);
    await pauseIfDue();
    return whole;
  };
  const fail = (message: string) => {
    worker.terminate();
    onError(message || CANNOT_START);
  };
  worker.onmessage = async ({ data }: MessageEvent<ParseWorkerMessage>) => {
    if (data.type === "complete") {
      worker.terminate();
      onDocument(await complete(data.doc));
    } else if (data.type === "beginning") {
      beginning = await complete(data.doc);
      await onDocument(beginning);
      worker.postMessage("rest" satisfies RestRequest);
    } else if (data.type === "text") {
      const last = data.goesOn && content.pop();
      for (const block of data.blocks) {
        const goesOn = last && last.type === "paragraph" && block.type === "paragraph";
        content.push(goesOn ? { ...block, content: [...last.content, ...block.content] } : block);
      }
    } else if (data.type === "rest" && beginning) {
      worker.terminate();
      const body = { ...data.rest.body, content };
      onRest(await tieRestToSource({ ...data.rest, body }, beginning));
    } else if (data.type === "error") fail(data.message);
  };
  worker.onerror = ({ message }) => fail(message);
  void withoutPictures(bytes).then((buffer) => {
    worker.postMessage({ buffer, sendsParts: true } satisfies ParseWorkerRequest, [buffer]);
  });
  return () => worker.terminate();
}
