import type { BlockContent, Document, RestOfDocument } from "../document";
import { type DocxInput, parseDocx } from "./parseDocx";

export type ParseWorkerRequest = Readonly<{
  buffer: DocxInput;
  /**
   * Whether the text comes once and, when it is long, in parts that are taken over quickly: the
   * "beginning" and, after a `RestRequest`, "text" and in the end the "rest".
   */
  sendsParts?: boolean;
}>;

export type ParseWorkerMessage =
  | Readonly<{ type: "progress"; stage: string; percent: number }>
  /** The document without headers, footers, notes and comments. */
  | Readonly<{ type: "phase1"; partialDoc: Document }>
  | Readonly<{ type: "complete"; doc: Document }>
  | Readonly<{ type: "beginning"; doc: Document }>
  | Readonly<{ type: "text"; blocks: readonly BlockContent[] }>
  /** All that the parts before did not bring. */
  | Readonly<{ type: "rest"; rest: RestOfDocument }>
  | Readonly<{ type: "error"; message: string }>;

/** Comes when the page has shown the beginning: the rest would hold that up. */
export type RestRequest = "rest";

/** A document of which nobody wants to hear: after it the browser knows the code, and reads faster. */
export type PracticeRequest = Readonly<{ practice: DocxInput }>;

/** Blocks that the page takes over in a few milliseconds. */
const BLOCKS_PER_MESSAGE = 500;

const post = (message: ParseWorkerMessage, transfer: Transferable[] = []) =>
  self.postMessage(message, { transfer });

let answerRest = () => {};

self.addEventListener(
  "message",
  async ({ data }: MessageEvent<ParseWorkerRequest | RestRequest | PracticeRequest>) => {
    if (data === "rest") return answerRest();
    if ("practice" in data) return void parseDocx(data.practice, { preloadFonts: false });
    const isRestWanted = new Promise<void>((resolve) => {
      answerRest = resolve;
    });
    let beginning: Document | undefined;
    const onBeginning = (doc: Document) => {
      beginning = doc;
      post({ type: "beginning", doc });
    };
    try {
      const doc = await parseDocx(data.buffer, {
        // Fonts loaded here would not serve the page.
        preloadFonts: false,
        onProgress: (stage, percent) => post({ type: "progress", stage, percent }),
        ...(data.sendsParts
          ? { onBeginning }
          : { onFirstPhaseComplete: (partialDoc) => post({ type: "phase1", partialDoc }) }),
      });
      if (beginning) {
        await isRestWanted;
        sendRest(doc, beginning);
      } else post({ type: "complete", doc }, buffersOf(doc));
    } catch (error) {
      post({ type: "error", message: (error instanceof Error && error.message) || String(error) });
    }
  },
);

function sendRest({ package: parts, source, templateVariables }: Document, beginning: Document) {
  const { content, comments, finalSectionProperties } = parts.document;
  const first = beginning.package.document.content.length;
  for (let start = first; start < content.length; start += BLOCKS_PER_MESSAGE) {
    post({ type: "text", blocks: content.slice(start, start + BLOCKS_PER_MESSAGE) });
  }
  const nodes = source?.body.content.slice(beginning.source?.body.content.length);
  const rest: RestOfDocument = {
    body: { content: [], comments, finalSectionProperties },
    source: source && nodes && { ...source, body: { ...source.body, content: nodes } },
    templateVariables,
  };
  post({ type: "rest", rest });
}

/** The worker is done with them: handing them over is much cheaper than copying. */
function buffersOf({ originalBuffer, package: { media } }: Document): Transferable[] {
  const buffers = [originalBuffer, ...[...media.values()].map((file) => file.data.buffer)];
  return [...new Set(buffers)].filter((buffer) => buffer instanceof ArrayBuffer);
}
