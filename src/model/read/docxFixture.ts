/*
 * Builds DOCX packages in memory from plain strings: `makeDocx` wraps a body in a main part, which
 * an entry of the same path in `parts` replaces, and `makePackage` zips the result.
 */
import { TextReader, Uint8ArrayWriter, ZipWriter } from "@zip.js/zip.js";

/**
 * A body that uses prefixes other than `w` and `r` has to declare them itself.
 */
const NAMESPACES = [
  'xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"',
  'xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships"',
].join(" ");

type Parts = Readonly<Record<string, string>>;

/** For tests: a package whose main part has this body, with other parts by their paths. */
export const makeDocx = (body: string, parts: Parts = {}) =>
  makePackage({
    "word/document.xml": `<w:document ${NAMESPACES}><w:body>${body}</w:body></w:document>`,
    ...parts,
  });

export async function makePackage(parts: Parts): Promise<Uint8Array<ArrayBuffer>> {
  const archive = new ZipWriter(new Uint8ArrayWriter(), { useWebWorkers: false });
  for (const [path, text] of Object.entries(parts)) await archive.add(path, new TextReader(text));
  return archive.close();
}
