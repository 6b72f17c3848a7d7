import type { Document } from "../../model/document";
import { makeDocx } from "../../model/read/docxFixture";
import { unzipDocx } from "../../model/read/docxPackage";
import { parseDocx } from "../../model/read/parseDocx";
import { type RepackOptions, repackDocx } from "./repackDocx";

// For tests: a document on its way out of a package and back.

export const read = async (body: string, parts?: Readonly<Record<string, string>>) =>
  parseDocx(await makeDocx(body, parts), { preloadFonts: false });

/** The parts of the saved package, and what stands in its body. */
export async function save(document: Document, options?: RepackOptions) {
  const { allXml, media, documentXml = "" } = await unzipDocx(await repackDocx(document, options));
  const [, body = ""] = /<w:body>(.*)<\/w:body>/s.exec(documentXml) ?? [];
  return { parts: allXml, media, documentXml, body };
}

export const p = (content: string, properties = "") => `<w:p>${properties}${content}</w:p>`;
export const r = (text: string, properties = "") => `<w:r>${properties}<w:t>${text}</w:t></w:r>`;
