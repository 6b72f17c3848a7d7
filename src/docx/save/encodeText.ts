import { pauseIfDue } from "../../model/pauseIfDue";

const CHUNK_LENGTH = 2 ** 18; // Takes a millisecond or two.

/** The bytes of a long text, made without holding the page up. */
export async function encodeText(pieces: readonly string[]): Promise<Blob[]> {
  const chunks: Blob[] = [];
  let chunk = "";
  await pauseIfDue();
  for (const piece of pieces) {
    // What nobody has touched is a single piece, which can be nearly the whole book.
    for (let start = 0, end = 0; start < piece.length; start = end) {
      end = findCut(piece, start + CHUNK_LENGTH);
      chunk += piece.slice(start, end);
      if (chunk.length < CHUNK_LENGTH) continue;
      chunks.push(new Blob([chunk]));
      chunk = "";
      await pauseIfDue();
    }
  }
  return [...chunks, new Blob([chunk])];
}

/** Not between the two halves of a character, which would both be lost. */
const findCut = (text: string, index: number) =>
  /[\uD800-\uDBFF]/.test(text.charAt(index - 1)) ? index + 1 : index;
