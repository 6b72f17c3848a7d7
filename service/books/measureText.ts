import { createHash } from "node:crypto";
import { countWords } from "../../src/model/countWords";
import { type RawDocxContent, unzipDocx } from "../../src/model/read/docxPackage";

/** What counting tells about a manuscript. */
export interface TextMeasures {
  /** Bytes of the DOCX. */
  size: number;
  wordCount: number;
  /** Missing where the author marks no chapters. */
  chapterCount?: number;
  /** The same for two files of which nobody could tell by reading which is which. */
  digest: string;
}

/** Throws an error whose message says what is wrong with a file that is no whole DOCX. */
export async function measureText(docx: Uint8Array<ArrayBuffer>): Promise<TextMeasures> {
  const content = await unzipDocx(ownBytes(docx));
  const { documentXml } = content;
  if (documentXml === undefined) throw new Error("the file holds no document");
  const chapterCount = documentXml.match(CHAPTER_HEADING)?.length;
  return {
    size: docx.byteLength,
    wordCount: countWordsIn(documentXml),
    ...(chapterCount && { chapterCount }),
    digest: digestOf(content),
  };
}

/** The bytes and no others: a Buffer may share its memory, also with its slices. */
export const ownBytes = (bytes: Uint8Array<ArrayBuffer>): ArrayBuffer =>
  bytes.byteLength === bytes.buffer.byteLength ? bytes.buffer : new Uint8Array(bytes).buffer;

/** Leaves out when and by whom the file was saved. */
function digestOf({ allXml, media }: RawDocxContent): string {
  const hash = createHash("sha256");
  for (const [path, part] of [...allXml, ...media]) {
    if (!path.startsWith("docProps/")) hash.update(path).update(part);
  }
  return hash.digest("base64url");
}

const CHAPTER_HEADING = /<w:pStyle w:val="(heading ?1|chapter|chapter ?heading)"/gi;

/**
 * Text, what stands between two words that touch, or one end of what is passed over: text boxes, and what was
 * moved elsewhere. Far faster than reading the whole document.
 */
const TEXT_OR_GAP =
  /<w:t(?: [^<>]*)?>([^<]*)<|<\/w:p>|<w:(?:tab|br|cr)\b|<(\/?)w:(?:txbxContent|moveFrom)(?: [^<>]*)?(?<!\/)>/g;

/** As the editor counts them. */
function countWordsIn(documentXml: string): number {
  let count = 0;
  // A word may go on in the next run.
  let text = "";
  let passedOver = 0;
  for (const [, piece = " ", slash] of documentXml.matchAll(TEXT_OR_GAP)) {
    if (slash !== undefined) passedOver += slash ? -1 : 1;
    if (passedOver > 0) continue;
    if (piece === " ") {
      count += countWords(text);
      text = "";
    } else text += piece;
  }
  return count + countWords(text);
}
