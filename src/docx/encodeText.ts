import { pauseIfDue } from "./pauseIfDue";

const CHUNK_LENGTH = 2 ** 18; // Takes a millisecond or two.

/** The bytes of a long text, made without holding the page up. */
export async function encodeText(pieces: readonly string[]): Promise<Uint8Array<ArrayBuffer>[]> {
  const encoder = new TextEncoder();
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  let chunk: string[] = [];
  let length = 0;
  await pauseIfDue();
  for (const [index, piece] of pieces.entries()) {
    chunk.push(piece);
    length += piece.length;
    if (length < CHUNK_LENGTH && index < pieces.length - 1) continue;
    chunks.push(encoder.encode(chunk.join("")));
    chunk = [];
    length = 0;
    await pauseIfDue();
  }
  return chunks;
}
