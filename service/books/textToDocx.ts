import type { Paragraph } from "../../src/model/paragraph";
import { createManuscript } from "./createManuscript";

/** A plain text as a DOCX: each line becomes a paragraph. */
export function textToDocx(bytes: Uint8Array): Promise<Uint8Array<ArrayBuffer>> {
  const lines = decodeText(bytes).split(/\r\n|[\r\n\f]/);
  // One empty line only parts two paragraphs, and that the style does here.
  const kept = lines.filter((line, index) => line.trim() || !lines[index - 1]?.trim());
  return createManuscript(kept.map(toParagraph));
}

const toParagraph = (line: string): Paragraph => ({
  type: "paragraph",
  content: line ? [{ type: "run", content: [{ type: "text", text: line }] }] : [],
});

/** By its byte order mark, else as UTF-8, else as old Windows programs write it. */
function decodeText(bytes: Uint8Array): string {
  const [first, second] = bytes;
  if (first === 0xff && second === 0xfe) return new TextDecoder("utf-16le").decode(bytes);
  if (first === 0xfe && second === 0xff) return new TextDecoder("utf-16be").decode(bytes);
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes);
  } catch {
    const letters = Buffer.from(bytes).toString("latin1");
    return letters.replace(
      /[\x80-\x9f]/g,
      (sign) => WINDOWS_SIGNS[sign.charCodeAt(0) - 0x80] ?? "",
    );
  }
}

// From 0x80 to 0x9f. Node's own decoder takes them for control characters.
const WINDOWS_SIGNS = [..."€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ"];
