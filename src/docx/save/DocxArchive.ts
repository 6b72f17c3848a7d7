import {
  BlobReader,
  type Entry,
  Uint8ArrayReader,
  Uint8ArrayWriter,
  Writer,
  ZipWriter,
} from "@zip.js/zip.js";
import { pauseIfDue } from "../../model/pauseIfDue";
import { decodePart, getPackedData, openArchive } from "../../model/read/docxPackage";
import { sum } from "../../model/sum";

const BYTE_ORDER_MARK = [0xef, 0xbb, 0xbf];
/** Bytes. Smaller parts are unpacked sooner than a worker starts. */
const WORKER_SIZE = 2 ** 18;
/** The first day that an archive knows. The clock's time would make equal packages differ. */
const NO_DATE = new Date(1980, 0, 1);

/** A package that is being saved: what is not written anew is copied as it is, still compressed. */
export class DocxArchive {
  readonly #bytes: ArrayBuffer;
  /** By their names, in the order of the archive. */
  readonly #entries: ReadonlyMap<string, Entry>;
  readonly #written = new Map<string, Blob>();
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
    return [...new Set([...this.#entries.keys(), ...this.#written.keys()])];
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

  /** Replaces a part or adds one. */
  write(path: string, ...content: BlobPart[]) {
    const name = this.find(path) ?? path;
    const mark = this.#marked.has(name) ? [new Uint8Array(BYTE_ORDER_MARK)] : [];
    this.#written.set(name, new Blob([...mark, ...content]));
  }

  async toBuffer(level: number): Promise<ArrayBuffer> {
    const archive = new ZipWriter(new PieceWriter(), { level });
    for (const name of this.names) {
      await pauseIfDue();
      const entry = this.#entries.get(name);
      const written = this.#written.get(name);
      if (written) {
        await archive.add(name, new BlobReader(written), { lastModDate: NO_DATE });
      } else if (entry?.directory) {
        await archive.add(name, undefined, { directory: true });
      } else if (entry) {
        // A part that nobody reads may be damaged, and must not hold back a save.
        const data = getPackedData(this.#bytes, entry);
        await archive.add(name, new ViewReader(data), { passThrough: true, entry });
      }
    }
    return archive.close();
  }
}

/** Reads without copying. */
class ViewReader extends Uint8ArrayReader {
  constructor(private readonly data: Uint8Array) {
    super(data);
  }

  override async readUint8Array(index: number, length: number) {
    return this.data.subarray(index, index + length);
  }
}

/** Copies each piece once, when their size is known: a growing buffer would move hundreds of photographs. */
class PieceWriter extends Writer<ArrayBuffer> {
  private readonly pieces: Uint8Array[] = [];

  override async writeUint8Array(piece: Uint8Array) {
    this.pieces.push(piece);
  }

  override async getData() {
    const whole = new Uint8Array(sum(this.pieces.map(({ length }) => length)));
    let end = 0;
    for (const piece of this.pieces) {
      whole.set(piece, end);
      end += piece.length;
    }
    return whole.buffer;
  }
}
