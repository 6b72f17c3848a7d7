/*
 * Builds a DOCX by putting the given content into the package of a blank one and writing that out.
 */
import { createDocx } from "../../src/docx/save/createDocx";
import type { BlockContent, DocxPackage } from "../../src/model/document";
import { parseDocx } from "../../src/model/read/parseDocx";
import type { SectionProperties } from "../../src/model/section";
import { createBlankDocx } from "../../src/services/blankDocx";

/** A DOCX with this content; what isn't given is as in a new book. */
export async function createManuscript(
  content: readonly BlockContent[],
  parts: Partial<DocxPackage> = {},
  page?: SectionProperties,
): Promise<Uint8Array<ArrayBuffer>> {
  const { package: empty } = await parseDocx(await createBlankDocx(), { preloadFonts: false });
  const finalSectionProperties = page ?? empty.document.finalSectionProperties;
  const document = { content, finalSectionProperties };
  // The order decides: the new document replaces the blank one, and `parts` come last, so a
  // `document` among them would win over `content` and `page`.
  return new Uint8Array(await createDocx({ package: { ...empty, document, ...parts } }));
}
