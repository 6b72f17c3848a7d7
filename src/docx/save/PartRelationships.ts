import type { Relationship } from "../../model/document";
import { relationshipsPathOf } from "../../model/read/docxPackage";
import { isOfKind, parseRelationships, targetPathOf } from "../../model/read/relationships";
import { XML_DECLARATION } from "../write/serializeDocument";
import type { AttributeValues } from "../write/xmlText";
import type { DocxArchive } from "./DocxArchive";
import { appendToRoot } from "./partText";

const NO_RELATIONSHIPS = `${XML_DECLARATION}\n<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships"/>`;

/** The relationships of one part, to which a save may add. */
export class PartRelationships {
  readonly #archive: DocxArchive;
  readonly #path: string;
  /** Where the part itself lies, which targets leave out. */
  readonly #folder: string;
  readonly #known: ReadonlyMap<string, Relationship>;
  readonly #text: string;
  readonly #added: AttributeValues[] = [];
  #lastId: number;

  private constructor(archive: DocxArchive, part: string, text = NO_RELATIONSHIPS) {
    this.#archive = archive;
    this.#folder = part.slice(0, part.lastIndexOf("/") + 1);
    this.#path = relationshipsPathOf(part);
    this.#known = parseRelationships(text);
    this.#text = text;
    this.#lastId = findMaxRId(text);
  }

  static async read(archive: DocxArchive, part: string): Promise<PartRelationships> {
    return new PartRelationships(archive, part, await archive.read(relationshipsPathOf(part)));
  }

  /** A relationship that the package had before this save. */
  get(id: string): Relationship | undefined {
    return this.#known.get(id);
  }

  /** The path in the package to which a relationship leads. */
  pathOf(id: string): string {
    return targetPathOf(this.#folder, this.#known.get(id)?.target ?? "");
  }

  has(kind: string): boolean {
    return [...this.#known.values()].some((one) => isOfKind(one, kind));
  }

  /** Returns the id of the new relationship. */
  add(type: string, target: string, targetMode?: Relationship["targetMode"]): string {
    const id = `rId${++this.#lastId}`;
    this.#added.push({ Id: id, Type: type, Target: target, TargetMode: targetMode });
    return id;
  }

  /** Adds one to another part of the package, named by its path there. */
  addPart(type: string, path: string): string {
    return this.add(
      type,
      path.startsWith(this.#folder) ? path.slice(this.#folder.length) : `/${path}`,
    );
  }

  /** Puts what was added into the package. */
  save() {
    if (this.#added.length === 0) return;
    this.#archive.write(this.#path, appendToRoot(this.#text, "Relationship", this.#added));
  }
}

/** The highest N among the ids of the form "rId" + N in the text of a relationships part. */
export function findMaxRId(relationships: string): number {
  let max = 0;
  for (const [, number] of relationships.matchAll(/\sId\s*=\s*["']rId(\d+)["']/g))
    max = Math.max(max, Number(number));
  return max;
}
