import type { Document } from "../document";
import { type DocxInput, parseDocx } from "./parseDocx";

export type ParseWorkerRequest = Readonly<{
  buffer: DocxInput;
  /** Whether "complete" leaves out what "phase1" has brought: the page stands still while it arrives. */
  sendsTextOnce?: boolean;
}>;

export type ParseWorkerMessage =
  | Readonly<{ type: "progress"; stage: string; percent: number }>
  /** The document without headers, footers, notes and comments. */
  | Readonly<{ type: "phase1"; partialDoc: Document }>
  | Readonly<{ type: "complete"; doc: Document }>
  | Readonly<{ type: "error"; message: string }>;

const post = (message: ParseWorkerMessage, transfer: Transferable[] = []) =>
  self.postMessage(message, { transfer });

self.addEventListener("message", async ({ data }: MessageEvent<ParseWorkerRequest>) => {
  try {
    const doc = await parseDocx(data.buffer, {
      // Fonts loaded here would not serve the page.
      preloadFonts: false,
      onProgress: (stage, percent) => post({ type: "progress", stage, percent }),
      onFirstPhaseComplete: (partialDoc) => post({ type: "phase1", partialDoc }),
    });
    const answer = data.sendsTextOnce ? omitFirstPhase(doc) : doc;
    post({ type: "complete", doc: answer }, buffersOf(answer));
  } catch (error) {
    post({ type: "error", message: (error instanceof Error && error.message) || String(error) });
  }
});

const omitFirstPhase = ({ package: parts, ...doc }: Document): Document => ({
  ...doc,
  originalBuffer: undefined,
  source: undefined,
  package: {
    ...parts,
    document: { content: [], comments: parts.document.comments },
    styles: undefined,
    media: new Map(),
  },
});

/** The worker is done with them: handing them over is much cheaper than copying. */
function buffersOf({ originalBuffer, package: { media } }: Document): Transferable[] {
  const buffers = [originalBuffer, ...[...media.values()].map((file) => file.data.buffer)];
  return [...new Set(buffers)].filter((buffer) => buffer instanceof ArrayBuffer);
}
