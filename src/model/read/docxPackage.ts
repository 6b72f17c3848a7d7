import {
  type Entry,
  type FileEntry,
  Uint8ArrayReader,
  Uint8ArrayWriter,
  ZipReader,
} from "@zip.js/zip.js";
import { sum } from "../sum";
import { getMapCaseInsensitive } from "./getMapCaseInsensitive";
import { parseRelationships, targetPathOf } from "./relationships";

/** The parts of a package that are read; a text is absent when the package lacks the part. */
export type RawDocxContent = Readonly<{
  /** The archive entry that holds the main part. */
  mainPart: string;
  documentXml: string;
  documentRels?: string;
  stylesXml?: string;
  themeXml?: string;
  settingsXml?: string;
  numberingXml?: string;
  footnotesXml?: string;
  endnotesXml?: string;
  commentsXml?: string;
  /** By path. */
  media: ReadonlyMap<string, Uint8Array<ArrayBuffer>>;
  /** Every XML and relationships part by its path as written. */
  allXml: ReadonlyMap<string, string>;
}>;

/**
 * Throws an error whose message tells the author what is wrong with the file. `isWanted` may leave out
 * parts that nobody is going to read.
 */
export async function unzipDocx(
  buffer: ArrayBuffer,
  isWanted: (path: string) => boolean = () => true,
): Promise<RawDocxContent> {
  const allXml = new Map<string, string>();
  const media = new Map<string, Uint8Array<ArrayBuffer>>();
  for (const { path, data } of await readEntries(buffer, isWanted)) {
    if (isXml(path)) allXml.set(path, decodePart(data));
    else media.set(path, data);
  }

  const part = (path: string) => getMapCaseInsensitive(allXml, path);
  const mainPart = findMainPart(allXml);
  // Other programs keep their documents in archives too.
  if (!mainPart) throw new Error(NO_DOCX);
  return {
    mainPart,
    documentXml: allXml.get(mainPart) ?? "",
    documentRels: part(relationshipsPathOf(mainPart)),
    stylesXml: part("word/styles.xml"),
    themeXml: part("word/theme/theme1.xml"),
    settingsXml: part("word/settings.xml"),
    numberingXml: part("word/numbering.xml"),
    footnotesXml: part("word/footnotes.xml"),
    endnotesXml: part("word/endnotes.xml"),
    commentsXml: part("word/comments.xml"),
    media,
    allXml,
  };
}

const isXml = (path: string) => /\.(xml|rels)$/i.test(path);
export const isMedia = (path: string) => /^word\/media\//i.test(path);
/** Without them a book is still whole, so damaged ones count as empty. */
const isBesideText = (path: string) => /^docProps\/|^word\/settings\.xml$/i.test(path);

/** A part's text without the mark that may stand before it; positions in it count from here. */
export const decodePart = (data: Uint8Array): string => new TextDecoder().decode(data);

/** Takes whatever can still be read, so that a book that opens can also be saved. */
export const openArchive = (buffer: ArrayBuffer) =>
  new ZipReader(new Uint8ArrayReader(new Uint8Array(buffer)), {
    // Many programs write headers that contradict each other; the checksums tell real damage.
    strictness: "tolerant",
    checkSignature: true,
    useWebWorkers: false,
  });

const LOCAL_HEADER_BYTES = 30;

/** What an archive holds of a file, as it lies there. */
export type PackedPart = Readonly<{
  data: Uint8Array<ArrayBuffer>;
  /** The checksum of what is packed. */
  signature: number;
  uncompressedSize: number;
  compressionMethod: number;
}>;

/** Without data where the archive is cut off. */
export function getPackedPart(archive: ArrayBuffer, entry: Entry): PackedPart {
  const { offset, compressedSize, signature = 0, uncompressedSize, compressionMethod } = entry;
  const description = { signature, uncompressedSize, compressionMethod };
  if (offset + LOCAL_HEADER_BYTES > archive.byteLength) {
    return { ...description, data: new Uint8Array() };
  }
  const header = new DataView(archive, offset, LOCAL_HEADER_BYTES);
  const start =
    offset + LOCAL_HEADER_BYTES + header.getUint16(26, true) + header.getUint16(28, true);
  return { ...description, data: new Uint8Array(archive).subarray(start, start + compressedSize) };
}

export const TOO_LARGE = "the file is too large; divide it into several";
// Archives may promise any size; this much more than their own still fits into memory. Photographs hardly
// grow: a book is never too large for those that its file holds.
const MAX_GROWTH_BYTES = 2 ** 29;

async function readEntries(buffer: ArrayBuffer, isWanted: (path: string) => boolean) {
  const refuse = (cause: unknown): never => {
    throw new Error(describeFault(new Uint8Array(buffer)), { cause });
  };
  const entries = (await openArchive(buffer).getEntries().catch(refuse)).filter(
    (entry): entry is FileEntry =>
      !entry.directory &&
      (isXml(entry.filename) || isMedia(entry.filename)) &&
      isWanted(entry.filename),
  );
  const size = sum(entries.map((entry) => entry.uncompressedSize));
  if (size - buffer.byteLength > MAX_GROWTH_BYTES) throw new Error(TOO_LARGE);
  const readEntry = async (entry: FileEntry) => ({
    path: entry.filename,
    data: await entry.getData(new Uint8ArrayWriter()).catch((cause: unknown) => {
      if (isBesideText(entry.filename)) return new Uint8Array();
      throw cause;
    }),
  });
  return Promise.all(entries.map(readEntry)).catch(refuse);
}

const NO_DOCX = "the file is not a DOCX document; save it as one in the program that it comes from";

/** Why a file that is no readable archive cannot be opened, by the signature it begins with. */
function describeFault(bytes: Uint8Array): string {
  const beginsWith = (...signature: readonly number[]) =>
    signature.every((byte, index) => bytes[index] === byte);
  if (beginsWith(0xd0, 0xcf, 0x11, 0xe0)) {
    return "the file is protected by a password or stored in an older format; save it as DOCX without a password";
  }
  return beginsWith(0x50, 0x4b)
    ? "the file is damaged or incomplete; fetch it once more, or open an older copy"
    : NO_DOCX;
}

/** Usually word/document.xml; any other name stands in the relationships of the package. */
function findMainPart(allXml: ReadonlyMap<string, string>): string | undefined {
  const find = (wanted: string) =>
    [...allXml.keys()].find((path) => path.toLowerCase() === wanted.toLowerCase());
  const usual = find("word/document.xml");
  if (usual) return usual;
  const relationships = parseRelationships(getMapCaseInsensitive(allXml, "_rels/.rels"));
  const named = [...relationships.values()].find(({ type }) => type.endsWith("/officeDocument"));
  return named && find(targetPathOf("", named.target));
}

export function relationshipsPathOf(part: string): string {
  const nameStart = part.lastIndexOf("/") + 1;
  return `${part.slice(0, nameStart)}_rels/${part.slice(nameStart)}.rels`;
}
