import { inflateRaw } from "pako";
import type { MediaFile } from "../document";
import { getPackedPart, isMedia, openArchive } from "./docxPackage";
import { getFilename, getMediaMimeType, mapMediaFiles, writeDataUrl } from "./media";

// A book can hold hundreds of megabytes of photographs, of which a page shows one or two. They stay
// packed in its file, and images name them by short addresses until somebody asks for more.

const SCHEME = "picture:";
const DEFLATED = 8;

/** The media files of a package as `buildMediaMap` gives them, without unpacking any. */
export async function findPictures(docx: ArrayBuffer): Promise<Map<string, MediaFile>> {
  const files: PackedPicture[] = [];
  for (const entry of await openArchive(docx).getEntries()) {
    const { filename: path, signature = 0, uncompressedSize, compressionMethod } = entry;
    if (entry.directory || !isMedia(path)) continue;
    // The same in every version of a book, so that what was noted of one holds for the others.
    const address = `${SCHEME}${signature.toString(36)}-${uncompressedSize}/${path}`;
    const packed = getPackedPart(docx, entry).data;
    const isDeflated = compressionMethod === DEFLATED;
    files.push(findPicture(address) ?? new PackedPicture(path, address, packed, isDeflated));
  }
  return mapMediaFiles(files);
}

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

/** Undefined for other addresses, and when no document has it any more. */
export const findPicture = (address: string): PackedPicture | undefined =>
  pictures.get(address)?.deref();

/** The source of an image as it can leave this page. */
export const toDataUrl = (src: string): string => findPicture(src)?.dataUrl ?? src;

class PackedPicture implements MediaFile {
  readonly filename: string;
  readonly mimeType: string;
  /** Where the browser finds it, once it is loaded. */
  url: string | undefined;
  private loading: Promise<string> | undefined;

  constructor(
    readonly path: string,
    readonly address: string,
    private readonly packed: Uint8Array<ArrayBuffer>,
    private readonly isDeflated: boolean,
  ) {
    this.filename = getFilename(path);
    this.mimeType = getMediaMimeType(path);
    pictures.set(address, new WeakRef(this));
  }

  get data(): Uint8Array {
    return this.isDeflated ? inflateRaw(this.packed) : this.packed.slice();
  }

  get dataUrl(): string {
    return writeDataUrl(this.mimeType, this.data);
  }

  /** Gives `url`. Fails for a damaged picture. */
  load(): Promise<string> {
    this.loading ??= this.unpack();
    return this.loading;
  }

  private async unpack(): Promise<string> {
    const packed = new Blob([this.packed]).stream();
    const data = this.isDeflated
      ? packed.pipeThrough(new DecompressionStream("deflate-raw"))
      : packed;
    const headers = { "Content-Type": this.mimeType };
    this.url = URL.createObjectURL(await new Response(data, { headers }).blob());
    unused.register(this, this.url);
    return this.url;
  }
}
