import type { BlockContent, Document, RestOfDocument } from "../document";
import type { Paragraph } from "../paragraph";
import { type DocxInput, parseDocx } from "./parseDocx";

export type ParseWorkerRequest = Readonly<{
  buffer: DocxInput;
  /**
   * Whether the text comes once and, when it is long, in parts that are taken over quickly: the
   * "beginning" and, after a `RestRequest`, "text" and in the end the "rest". The text of a document that holds
   * a paragraph as long as a book comes before it.
   */
  sendsParts?: boolean;
}>;

export type ParseWorkerMessage =
  | Readonly<{ type: "progress"; stage: string; percent: number }>
  /** The document without headers, footers, notes and comments. */
  | Readonly<{ type: "phase1"; partialDoc: Document }>
  | Readonly<{ type: "complete"; doc: Document }>
  | Readonly<{ type: "beginning"; doc: Document }>
  /** With `goesOn` the first block is the next part of the last paragraph. */
  | Readonly<{ type: "text"; blocks: readonly BlockContent[]; goesOn?: boolean }>
  /** All that the parts before did not bring. */
  | Readonly<{ type: "rest"; rest: RestOfDocument }>
  | Readonly<{ type: "error"; message: string }>;

/** Comes when the page has shown the beginning: the rest would hold that up. */
export type RestRequest = "rest";

/** A document of which nobody wants to hear: after it the browser knows the code, and reads faster. */
export type PracticeRequest = Readonly<{ practice: DocxInput }>;

/** Blocks that the page takes over in a few milliseconds. */
const BLOCKS_PER_MESSAGE = 500;
/** The same of what a paragraph holds. */
const ITEMS_PER_MESSAGE = 5000;

const post = (message: ParseWorkerMessage, transfer: Transferable[] = []) =>
  self.postMessage(message, { transfer });

/**
 * Browsers don't tell when a worker dies. So it holds a lock under its own name as long as it lives: whoever
 * gets that after the first message knows that the worker is gone.
 */
const life = new Promise<void>((begin) => {
  const hold = () => {
    begin();
    return new Promise<never>(() => {});
  };
  // Not every page may have locks.
  if (self.name && navigator.locks) navigator.locks.request(self.name, hold).catch(begin);
  else begin();
});

let answerRest = () => {};

self.addEventListener(
  "message",
  async ({ data }: MessageEvent<ParseWorkerRequest | RestRequest | PracticeRequest>) => {
    if (data === "rest") return answerRest();
    if ("practice" in data) return void parseDocx(data.practice, { preloadFonts: false });
    const isRestWanted = new Promise<void>((resolve) => {
      answerRest = resolve;
    });
    await life;
    let beginning: Document | undefined;
    const onBeginning = (doc: Document) => {
      beginning = doc;
      postDocument("beginning", doc);
    };
    try {
      const doc = await parseDocx(data.buffer, {
        // Fonts loaded here would not serve the page.
        preloadFonts: false,
        keepsPicturesPacked: data.sendsParts === true,
        onProgress: (stage, percent) => post({ type: "progress", stage, percent }),
        ...(data.sendsParts
          ? { onBeginning }
          : { onFirstPhaseComplete: (partialDoc) => post({ type: "phase1", partialDoc }) }),
      });
      if (beginning) {
        await isRestWanted;
        sendRest(doc, beginning);
      } else if (data.sendsParts) postDocument("complete", doc);
      else post({ type: "complete", doc }, buffersOf(doc));
    } catch (error) {
      post({ type: "error", message: (error instanceof Error && error.message) || String(error) });
    }
  },
);

/** Without the package and the pictures in it, which whoever wants parts has already. */
function postDocument(type: "beginning" | "complete", doc: Document) {
  const { content, sections, ...body } = doc.package.document;
  const isTextApart = content.some(isLong);
  if (isTextApart) sendText(content);
  const document = isTextApart ? { ...body, content: [] } : doc.package.document;
  const { originalBuffer: _, ...sent } = doc;
  post({ type, doc: { ...sent, package: { ...doc.package, document, media: new Map() } } });
}

function sendRest({ package: parts, source, templateVariables }: Document, beginning: Document) {
  const { content, comments, finalSectionProperties } = parts.document;
  sendText(content.slice(beginning.package.document.content.length));
  const nodes = source?.body.content.slice(beginning.source?.body.content.length);
  const rest: RestOfDocument = {
    body: { content: [], comments, finalSectionProperties },
    source: source && nodes && { ...source, body: { ...source.body, content: nodes } },
    templateVariables,
  };
  post({ type: "rest", rest });
}

const isLong = (block: BlockContent): block is Paragraph =>
  block.type === "paragraph" && block.content.length > ITEMS_PER_MESSAGE;

function sendText(blocks: readonly BlockContent[]) {
  let waiting: BlockContent[] = [];
  const send = () => {
    if (waiting.length > 0) post({ type: "text", blocks: waiting });
    waiting = [];
  };
  for (const block of blocks) {
    if (isLong(block) || waiting.length === BLOCKS_PER_MESSAGE) send();
    if (!isLong(block)) {
      waiting.push(block);
      continue;
    }
    for (let start = 0; start < block.content.length; start += ITEMS_PER_MESSAGE) {
      const content = block.content.slice(start, start + ITEMS_PER_MESSAGE);
      post({ type: "text", blocks: [{ ...block, content }], goesOn: start > 0 });
    }
  }
  send();
}

/** The worker is done with them: handing them over is much cheaper than copying. */
function buffersOf({ originalBuffer, package: { media } }: Document): Transferable[] {
  const buffers = [originalBuffer, ...[...media.values()].map((file) => file.data.buffer)];
  return [...new Set(buffers)].filter((buffer) => buffer instanceof ArrayBuffer);
}
