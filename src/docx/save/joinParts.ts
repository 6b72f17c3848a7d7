import { soundBlobOf } from "../../model/blobOf";
import { pauseIfDue } from "../../model/pauseIfDue";
import { type PackedPart, TOO_LARGE } from "../../model/read/docxPackage";

const LOCAL_HEADER = 0x04034b50;
const DIRECTORY_HEADER = 0x02014b50;
const DIRECTORY_END = 0x06054b50;
const VERSION = 20;
const NAMES_IN_UTF8 = 0x0800;
/** The clock's time would make equal packages differ. */
const MIDNIGHT = 0;
const FIRST_DAY = 0x21;
/** An archive counts its bytes in so many bits. */
const MOST_BYTES = 2 ** 32 - 1;

/**
 * An archive of parts that are packed already. None of them is moved, however large the pictures of a book
 * are: the browser puts the file together where it is stored or sent.
 */
export async function joinParts(parts: ReadonlyMap<string, PackedPart>): Promise<Blob> {
  const sources = new Map<ArrayBuffer, Blob>();
  for (const { buffer } of Array.from(parts.values(), ({ data }) => data)) {
    if (!sources.has(buffer)) sources.set(buffer, await soundBlobOf(buffer));
  }
  const files: BlobPart[] = [];
  const directory: number[] = [];
  let count = 0;
  let size = 0;
  for (const [name, { data, signature, compressionMethod, uncompressedSize }] of parts) {
    const path = new TextEncoder().encode(name);
    const description = [
      ...short(VERSION, NAMES_IN_UTF8, compressionMethod, MIDNIGHT, FIRST_DAY),
      ...long(signature, data.length, uncompressedSize),
      ...short(path.length, 0),
    ];
    directory.push(...long(DIRECTORY_HEADER), ...short(VERSION), ...description);
    directory.push(...short(0, 0, 0, 0, 0), ...long(size), ...path);
    const header = Uint8Array.from([...long(LOCAL_HEADER), ...description, ...path]);
    const source = sources.get(data.buffer);
    if (source) files.push(header, source.slice(data.byteOffset, data.byteOffset + data.length));
    await pauseIfDue(); // the page waits for the browser at each slice
    count += 1;
    size += header.length + data.length;
  }
  if (size > MOST_BYTES) throw new Error(TOO_LARGE);
  const end = [...long(DIRECTORY_END), ...short(0, 0, count, count)];
  end.push(...long(directory.length, size), ...short(0));
  return new Blob([...files, Uint8Array.from(directory), Uint8Array.from(end)]);
}

const short = (...values: readonly number[]) => values.flatMap(bytesOf(2));
const long = (...values: readonly number[]) => values.flatMap(bytesOf(4));

/** The lowest comes first. */
const bytesOf = (count: number) => (value: number) =>
  Array.from({ length: count }, (_, index) => Math.floor(value / 256 ** index) % 256);
