import { digestOf } from "../services/digestOf";
import type { BookRecord, KnownFile } from "../services/records/bookRecord";

/** `name` may be a whole path. */
export const describeFile = async (name: string, docx: BlobPart): Promise<KnownFile> => ({
  name: name.replace(/.*[/\\]/, ""),
  digest: await digestOf(new Blob([docx])),
});

/** The book that was made from the file, or last saved to it; of several the newest. */
export const findBookOfFile = (
  books: readonly BookRecord[],
  { name, digest }: KnownFile,
): BookRecord | undefined =>
  books
    .filter(({ knownFiles = [] }) =>
      knownFiles.some((known) => known.name === name && known.digest === digest),
    )
    .toSorted((one, other) => (other.createdAt ?? 0) - (one.createdAt ?? 0))[0];

/** The file from which the book was made stays the first. */
export function withSavedFile(
  { knownFiles: [source, ...saved] = [] }: BookRecord,
  file: KnownFile,
): KnownFile[] {
  const others = saved.filter(({ name }) => name !== file.name);
  return source ? [source, ...others, file] : [file];
}
