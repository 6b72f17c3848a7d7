import { BlobReader, type Entry, Uint8ArrayWriter, ZipWriter } from "@zip.js/zip.js";
import { pauseIfDue } from "../../model/pauseIfDue";
import {
  decodePart,
  getPackedPart,
  openArchive,
  type PackedPart,
} from "../../model/read/docxPackage";
import { joinParts } from "./joinParts";

const BYTE_ORDER_MARK = [0xef, 0xbb, 0xbf];
/** Bytes. Smaller parts are unpacked sooner than a worker starts. */
const WORKER_SIZE = 2 ** 18;

/** A package that is being saved: what is not written anew is copied as it is, still compressed. */
export class DocxArchive {
  readonly #bytes: ArrayBuffer;
  /** By their names, in the order of the archive. */
  readonly #entries: ReadonlyMap<string, Entry>;
  readonly #written = new Map<string, Blob>();
  readonly #packed = new Map<string, PackedPart>();
  /** The parts that begin with a byte order mark, which their text does not show. */
  readonly #marked = new Set<string>();

  private constructor(bytes: ArrayBuffer, entries: readonly Entry[]) {
    this.#bytes = bytes;
    this.#entries = new Map(entries.map((entry) => [entry.filename, entry]));
  }

  static empty = () => new DocxArchive(new ArrayBuffer(0), []);

  static async open(bytes: ArrayBuffer): Promise<DocxArchive> {
    return new DocxArchive(bytes, await openArchive(bytes).getEntries());
  }

  get names(): string[] {
    return [...new Set([...this.#entries.keys(), ...this.#packed.keys(), ...this.#written.keys()])];
  }

  /** The name that a part has in the archive, where the case of its letters may differ. */
  find(path: string): string | undefined {
    const wanted = path.toLowerCase();
    return this.names.find((name) => name.toLowerCase() === wanted);
  }

  /** The text of a part as it is now. */
  async read(path: string): Promise<string | undefined> {
    const name = this.find(path) ?? path;
    const written = this.#written.get(name);
    if (written) return written.text();
    const entry = this.#entries.get(name);
    if (!entry || entry.directory) return undefined;
    await pauseIfDue();
    const useWebWorkers = entry.uncompressedSize > WORKER_SIZE;
    const data = await entry.getData(new Uint8ArrayWriter(), { useWebWorkers });
    if (BYTE_ORDER_MARK.every((byte, index) => data[index] === byte)) this.#marked.add(name);
    return decodePart(data);
  }

  /** Replaces a part or adds one. Answers its name. */
  write(path: string, ...content: BlobPart[]): string {
    const name = this.find(path) ?? path;
    const mark = this.#marked.has(name) ? [new Uint8Array(BYTE_ORDER_MARK)] : [];
    this.#written.set(name, new Blob([...mark, ...content]));
    return name;
  }

  /** The same for a new part that is packed already. */
  writePacked(path: string, part: PackedPart): string {
    this.#packed.set(path, part);
    return path;
  }

  /** Packs what was written; all else stays where it is. */
  async toBlob(level: number): Promise<Blob> {
    const writer = new ZipWriter(new Uint8ArrayWriter(), { level });
    for (const [name, written] of this.#written) {
      await pauseIfDue();
      await writer.add(name, new BlobReader(written));
    }
    const packed = (await writer.close()).buffer;
    const parts = new Map<string, PackedPart>();
    // A part that nobody reads may be damaged, and must not hold back a save.
    for (const [name, entry] of this.#entries) parts.set(name, getPackedPart(this.#bytes, entry));
    for (const [name, part] of this.#packed) parts.set(name, part);
    for (const entry of await openArchive(packed).getEntries()) {
      parts.set(entry.filename, getPackedPart(packed, entry));
    }
    return joinParts(parts);
  }

  toBuffer = async (level: number): Promise<ArrayBuffer> =>
    (await this.toBlob(level)).arrayBuffer();
}
