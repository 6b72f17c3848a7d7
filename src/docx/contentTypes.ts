import { getMediaMimeType } from "../model/media";
import type { DocxArchive } from "./DocxArchive";
import { appendToRoot } from "./partText";

const CONTENT_TYPES = "[Content_Types].xml";

/** Says what a new part is, where the package does not say so already. */
export async function ensurePartType(archive: DocxArchive, path: string, contentType: string) {
  const types = await archive.read(CONTENT_TYPES);
  if (types === undefined || types.includes(`/${path}`)) return;
  const override = { PartName: `/${path}`, ContentType: contentType };
  archive.write(CONTENT_TYPES, appendToRoot(types, "Override", override));
}

/** The same for all parts with an extension. */
export async function ensureExtensionTypes(archive: DocxArchive, extensions: Iterable<string>) {
  let types = await archive.read(CONTENT_TYPES);
  if (types === undefined) return;
  for (const extension of new Set(extensions)) {
    if (types.toLowerCase().includes(`extension="${extension}"`)) continue;
    const values = { Extension: extension, ContentType: getMediaMimeType(extension) };
    types = appendToRoot(types, "Default", values);
  }
  archive.write(CONTENT_TYPES, types);
}
