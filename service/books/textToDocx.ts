import type { Paragraph } from "../../src/model/paragraph";
import { plainParagraphs } from "../../src/model/plainParagraphs";
import { createManuscript } from "./createManuscript";

export const textToDocx = (bytes: Uint8Array): Promise<Uint8Array<ArrayBuffer>> =>
  createManuscript(plainParagraphs(decodeText(bytes)).map(toParagraph));

/** A tab among the letters would be a blank for other programs. */
const toParagraph = (line: string): Paragraph => ({
  type: "paragraph",
  content: (line.match(/\t|[^\t]+/g) ?? []).map((text) => ({
    type: "run",
    content: [text === "\t" ? { type: "tab" } : { type: "text", text }],
  })),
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
