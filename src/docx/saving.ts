import type { Document } from "../model/document";
import type { DocxArchive } from "./DocxArchive";
import type { PartRelationships } from "./PartRelationships";

/** One save of a document. */
export type Saving = Readonly<{
  document: Document;
  archive: DocxArchive;
  /** Those of the main part. */
  relationships: PartRelationships;
}>;

/** Returns the record itself or another one to write in its place. */
export type EditRecord = (record: object) => object;
