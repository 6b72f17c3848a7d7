import type { Document } from "../document";
import { type DocxInput, parseDocx } from "./parseDocx";

export type ParseWorkerRequest = Readonly<{ buffer: DocxInput }>;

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
    post({ type: "complete", doc }, buffersOf(doc));
  } catch (error) {
    post({ type: "error", message: (error instanceof Error && error.message) || String(error) });
  }
});

/** The worker is done with them: handing them over is much cheaper than copying. */
function buffersOf({ originalBuffer, package: { media } }: Document): Transferable[] {
  const buffers = [originalBuffer, ...[...media.values()].map((file) => file.data.buffer)];
  return [...new Set(buffers)].filter((buffer) => buffer instanceof ArrayBuffer);
}
