import { ensurePartType } from "./contentTypes";
import type { DocxArchive } from "./DocxArchive";
import { NAMESPACES } from "./namespaces";
import type { PartRelationships } from "./PartRelationships";

export type PartKind =
  "comments" | "endnotes" | "footer" | "footnotes" | "header" | "numbering" | "styles";

const CONTENT_TYPE = "application/vnd.openxmlformats-officedocument.wordprocessingml";

export const relationshipTypeOf = (kind: PartKind) => `${NAMESPACES.r}/${kind}`;

/** Says in the package what the part at `path` is. */
export const ensureTypeOf = (kind: PartKind, path: string, archive: DocxArchive) =>
  ensurePartType(archive, path, `${CONTENT_TYPE}.${kind}+xml`);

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
