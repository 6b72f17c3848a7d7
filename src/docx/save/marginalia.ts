/*
 * Brings headers and footers up to date within one save. Those that are still as they were read
 * are left alone; the others are rewritten at their own path or, when their id has no fitting
 * relationship, become new parts under free names. In both cases the blocks pass through
 * `withReferences` before they become XML.
 */
import type { Document, DocxPackage, HeaderFooter } from "../../model/document";
import { isOfKind } from "../../model/read/relationships";
import { isAsRead, partOf } from "../../model/source";
import { serializeHeaderFooter } from "../write/serializeDocument";
import type { DocxArchive } from "./DocxArchive";
import { PartRelationships } from "./PartRelationships";
import { ensureTypeOf, relationshipTypeOf } from "./packageParts";
import type { EditRecord } from "./records";
import { withReferences } from "./references";
import { rewritePart } from "./rewritePart";
import { SourceTexts } from "./sourceTexts";

/** One save of a document. */
export type Saving = Readonly<{
  document: Document;
  archive: DocxArchive;
  /** Those of the main part. */
  relationships: PartRelationships;
}>;

/**
 * Writes the headers and footers that are no longer what was read. Returns the relationship ids of new
 * ones by the ids under which the document has them.
 */
export async function serializeHeadersFootersToZip(
  { document, archive, relationships }: Saving,
  edit: EditRecord,
): Promise<ReadonlyMap<string, string>> {
  const { package: parts } = document;
  const newIds = new Map<string, string>();
  for (const [id, record] of [...(parts.headers ?? []), ...(parts.footers ?? [])]) {
    // The kind must match too: a footer whose id names another kind of relationship here counts as
    // new.
    const isKnown = isOfKind(relationships.get(id), record.type);
    if (isKnown && isAsRead(record)) continue;
    const path = isKnown ? relationships.pathOf(id) : freePath(record.type, archive);
    // One at a time, because `freePath` asks the archive which names are taken: two new headers
    // written at once could both become header1.xml.
    await writeHeaderFooter(record, path, parts, archive, edit);
    if (isKnown) continue;
    await ensureTypeOf(record.type, path, archive);
    // Only new parts enter the map. An id that is missing from it still holds.
    newIds.set(id, relationships.addPart(relationshipTypeOf(record.type), path));
  }
  return newIds;
}

async function writeHeaderFooter(
  record: HeaderFooter,
  path: string,
  { media, theme }: DocxPackage,
  archive: DocxArchive,
  edit: EditRecord,
) {
  const text = await archive.read(path);
  // The first block that was read from this very part gives the source. If all the content came
  // from elsewhere there is none, and the part is written whole.
  const partRead = record.content.map(partOf).find((part) => part?.entry === path);
  const source = text === undefined ? undefined : partRead;
  const relationships = await PartRelationships.read(archive, path);
  const references = { archive, relationships, media, source, edit };
  const blocks = await withReferences(record.content, references);
  const written =
    source && text !== undefined
      ? await rewritePart({ text, source, theme, blocks })
      : [serializeHeaderFooter({ ...record, content: blocks }, new SourceTexts())];
  archive.write(path, ...written);
  // These belong to the header or footer itself, not to the main part. They are saved last, after
  // `withReferences` has had them in hand.
  relationships.save();
}

/**
 * Takes the lowest free number, gaps included: beside header1.xml and header3.xml a new header
 * becomes header2.xml.
 */
function freePath(type: HeaderFooter["type"], archive: DocxArchive): string {
  let number = 1;
  while (archive.find(`word/${type}${number}.xml`)) number++;
  return `word/${type}${number}.xml`;
}
