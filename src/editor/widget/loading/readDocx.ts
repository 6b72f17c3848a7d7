import { createEmptyDocx } from "../../../docx/save/createEmptyDocx";
import type { BlockContent, Document, RestOfDocument } from "../../../model/document";
import { pauseIfDue } from "../../../model/pauseIfDue";
import { TOO_LARGE } from "../../../model/read/docxPackage";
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

/** A worker that dies, or whose answer finds no room, can't say so itself. */
const NO_ROOM = `Failed to parse DOCX: ${TOO_LARGE}`;

/** The browser gives no reason when it can't load a worker. */
const CANNOT_START = "Worker parse error; reload the page, or start the program again";

function startReader() {
  const name = `reader ${Math.random()}`;
  const worker = new Worker(new URL("../../../model/read/parseDocx.worker.ts", import.meta.url), {
    type: "module",
    name,
  });
  return { name, worker };
}

/** Has started already and waits for a document. */
let spareReader: ReturnType<typeof startReader> | undefined;

/** To be called while the author is still choosing: the next document is then read at once. */
export function prepareReading(): void {
  void prepareFonts();
  if (spareReader) return;
  const reader = startReader();
  const { worker } = reader;
  spareReader = reader;
  // Of one that can't start nobody would hear any more: reading starts another, and reports it.
  worker.onerror = () => {
    spareReader = undefined;
  };
  void createEmptyDocx().then((practice) => {
    if (reader === spareReader) worker.postMessage({ practice } satisfies PracticeRequest);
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
  const { name, worker } = spareReader ?? startReader();
  spareReader = undefined;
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
  const watch = new AbortController();
  const dismissWorker = () => {
    watch.abort();
    worker.terminate();
  };
  let isOver = false;
  const stop = () => {
    isOver = true;
    dismissWorker();
  };
  const fail = (message: string) => {
    if (isOver) return;
    stop();
    onError(message || CANNOT_START);
  };
  const take = async (data: ParseWorkerMessage) => {
    if (data.type === "complete") {
      dismissWorker();
      await onDocument(await complete(data.doc));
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
      dismissWorker();
      const body = { ...data.rest.body, content };
      onRest(await tieRestToSource({ ...data.rest, body }, beginning));
    } else if (data.type === "error") fail(data.message);
  };
  const failWith = (error: unknown) =>
    fail(`The text could not be shown: ${error instanceof Error ? error.message : error}`);
  worker.onmessage = ({ data }: MessageEvent<ParseWorkerMessage>) => {
    take(data).catch(failWith);
  };
  const noticeDeath = () => {
    const request = navigator.locks?.request(name, watch, () => fail(NO_ROOM));
    request?.catch(() => {}); // the worker has done its part
  };
  worker.addEventListener("message", noticeDeath, { once: true });
  worker.addEventListener("messageerror", () => fail(NO_ROOM)); // the property is missing in some browsers
  worker.onerror = ({ message }) => fail(message);
  const send = async () => {
    const buffer = await withoutPictures(bytes);
    const request: ParseWorkerRequest = { buffer, sendsParts: true };
    worker.postMessage(request, [buffer]);
  };
  send().catch(failWith);
  return stop;
}
