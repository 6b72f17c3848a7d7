import { getMediaMimeType } from "../../model/read/media";
import { NAMESPACES } from "../write/namespaces";
import type { DocxArchive } from "./DocxArchive";
import type { PartRelationships } from "./PartRelationships";
import { appendToRoot } from "./partText";

export type PartKind =
  | "comments"
  | "commentsExtended"
  | "endnotes"
  | "footer"
  | "footnotes"
  | "header"
  | "numbering"
  | "styles";

const CONTENT_TYPES = "[Content_Types].xml";
const CONTENT_TYPE = "application/vnd.openxmlformats-officedocument.wordprocessingml";

const EXTENDED = "http://schemas.microsoft.com/office/2011/relationships";

export const relationshipTypeOf = (kind: PartKind) =>
  `${kind === "commentsExtended" ? EXTENDED : NAMESPACES.r}/${kind}`;

/** Says in the package what the part at `path` is, unless that is known. */
export async function ensureTypeOf(kind: PartKind, path: string, archive: DocxArchive) {
  const types = await archive.read(CONTENT_TYPES);
  if (types === undefined || types.includes(`/${path}`)) return;
  const override = { PartName: `/${path}`, ContentType: `${CONTENT_TYPE}.${kind}+xml` };
  archive.write(CONTENT_TYPES, appendToRoot(types, "Override", [override]));
}

/** The same for pictures, which have the type of their extension. */
export async function ensureExtensionTypes(archive: DocxArchive, extensions: Iterable<string>) {
  const types = await archive.read(CONTENT_TYPES);
  if (types === undefined) return;
  const known = types.toLowerCase();
  const added = [...new Set(extensions)]
    .filter((extension) => !known.includes(`extension="${extension}"`))
    .map((extension) => ({ Extension: extension, ContentType: getMediaMimeType(extension) }));
  archive.write(CONTENT_TYPES, appendToRoot(types, "Default", added));
}

/** Writes a part of which there is one at most, and makes it known where the package lacks it. */
export async function writeOnlyPart(
  kind: Exclude<PartKind, "header" | "footer">,
  text: string,
  archive: DocxArchive,
  relationships: PartRelationships,
) {
  const path = archive.find(`word/${kind}.xml`) ?? `word/${kind}.xml`;
  archive.write(path, text);
  await ensureTypeOf(kind, path, archive);
  if (!relationships.has(kind)) relationships.addPart(relationshipTypeOf(kind), path);
}
