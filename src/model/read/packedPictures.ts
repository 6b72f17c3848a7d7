import { BlobReader, Uint8ArrayWriter, ZipWriter } from "@zip.js/zip.js";
import { inflateRaw } from "pako";
import type { MediaFile } from "../document";
import { getPackedPart, isMedia, openArchive, type PackedPart } from "./docxPackage";
import { getFilename, getMediaMimeType, mapMediaFiles, writeDataUrl } from "./media";

// A book can hold hundreds of megabytes of photographs, of which a page shows one or two. They stay
// packed in its file, and images name them by short addresses until somebody asks for more. One that an
// author puts in is packed at once, as it will lie in his book.

const SCHEME = "picture:";
const DEFLATED = 8;

/** The media files of a package as `buildMediaMap` gives them, without unpacking any. */
export async function findPictures(docx: ArrayBuffer): Promise<Map<string, MediaFile>> {
  const files: MediaFile[] = [];
  for (const entry of await openArchive(docx).getEntries()) {
    const { filename: path } = entry;
    if (entry.directory || !isMedia(path)) continue;
    const picture = keepPicture(getPackedPart(docx, entry), getMediaMimeType(path));
    files.push(new PictureFile(path, picture));
  }
  return mapMediaFiles(files);
}

/** Whoever keeps the answer keeps the picture. */
export async function packPicture(file: Blob): Promise<PackedPicture> {
  const archive = new ZipWriter(new Uint8ArrayWriter(), { level: SMALL.test(file.type) ? 0 : 6 });
  await archive.add("picture", new BlobReader(file));
  const { buffer } = await archive.close();
  const [entry] = await openArchive(buffer).getEntries();
  if (!entry) throw new Error("The picture could not be packed.");
  return keepPicture(getPackedPart(buffer, entry), file.type);
}

/** Nothing more can be taken from these. */
const SMALL = /^image\/(png|jpeg|gif|webp|avif)$/;

/** A copy of a package in which nothing stands in the place of its pictures. */
export async function withoutPictures(docx: ArrayBuffer): Promise<ArrayBuffer> {
  const entries = await openArchive(docx)
    .getEntries()
    .catch(() => []); // whoever reads it says why it can't be read
  const pictures = entries.flatMap((entry) =>
    !entry.directory && isMedia(entry.filename) ? [getPackedPart(docx, entry).data] : [],
  );
  // Memory into which nobody has written takes neither time nor room.
  const copy = new Uint8Array(docx.byteLength);
  let end = 0;
  const copyUpTo = (start: number) => {
    if (start > end) copy.set(new Uint8Array(docx, end, start - end), end);
  };
  for (const { byteOffset, length } of pictures.sort((a, b) => a.byteOffset - b.byteOffset)) {
    copyUpTo(byteOffset);
    end = Math.max(end, byteOffset + length);
  }
  copyUpTo(docx.byteLength);
  return copy.buffer;
}

/** Whoever holds a document holds its pictures. */
const pictures = new Map<string, WeakRef<PackedPicture>>();
const unused = new FinalizationRegistry<string>((url) => URL.revokeObjectURL(url));

export const isPictureAddress = (src: string) => src.startsWith(SCHEME);

export const mimeTypeOfAddress = (address: string) => address.slice(address.indexOf("/") + 1);

/** Undefined for other addresses, and when nobody holds it any more. */
export const findPicture = (address: string): PackedPicture | undefined =>
  pictures.get(address)?.deref();

/** One for all that are alike, so that what was noted of a book holds for its other versions. */
function keepPicture(packed: PackedPart, mimeType: string): PackedPicture {
  const { signature, uncompressedSize } = packed;
  const address = `${SCHEME}${signature.toString(36)}-${uncompressedSize}/${mimeType}`;
  const known = findPicture(address);
  if (known) return known;
  const picture = new PackedPicture(address, mimeType, packed);
  pictures.set(address, new WeakRef(picture));
  return picture;
}

export class PackedPicture {
  /** Where the browser finds it, once it is loaded. */
  url: string | undefined;
  #loading: Promise<string> | undefined;
  /** Out of sight of whoever goes through the fields of a document. */
  readonly #packed: PackedPart;

  constructor(
    readonly address: string,
    readonly mimeType: string,
    packed: PackedPart,
  ) {
    this.#packed = packed;
  }

  get packed(): PackedPart {
    return this.#packed;
  }

  get data(): Uint8Array {
    const { data, compressionMethod } = this.#packed;
    return compressionMethod === DEFLATED ? inflateRaw(data) : data.slice();
  }

  get dataUrl(): string {
    return writeDataUrl(this.mimeType, this.data);
  }

  /** Gives `url`. Fails for a damaged picture. */
  load(): Promise<string> {
    this.#loading ??= this.#unpack();
    return this.#loading;
  }

  /** A text that is written down names it only. */
  toJSON() {
    return undefined;
  }

  async #unpack(): Promise<string> {
    const { data, compressionMethod } = this.#packed;
    const packed = new Blob([data]).stream();
    const unpacked =
      compressionMethod === DEFLATED
        ? packed.pipeThrough(new DecompressionStream("deflate-raw"))
        : packed;
    const headers = { "Content-Type": this.mimeType };
    this.url = URL.createObjectURL(await new Response(unpacked, { headers }).blob());
    unused.register(this, this.url);
    return this.url;
  }
}

class PictureFile implements MediaFile {
  readonly filename: string;

  constructor(
    readonly path: string,
    readonly picture: PackedPicture,
  ) {
    this.filename = getFilename(path);
  }

  get address() {
    return this.picture.address;
  }

  get mimeType() {
    return this.picture.mimeType;
  }

  get data() {
    return this.picture.data;
  }

  get dataUrl() {
    return this.picture.dataUrl;
  }
}
