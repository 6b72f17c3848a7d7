import { keptStretchesOf, type Text } from "../../model/keptText";
import type { ComplexField, Paragraph } from "../../model/paragraph";
import { isMovedMarker, recordAsRead } from "../../model/source";
import { type Strand, type Thing, takeApart } from "../../model/strands";
import { serializeParagraphContent } from "../write/serializeParagraph";
import { escapeXml } from "../write/xmlText";
import { type FileParagraph, isMarker, type Leaf } from "./FileParagraph";
import type { SourceTexts } from "./sourceTexts";

/** A strand, or a piece of one, as it is written. */
export type Part = Readonly<{
  strand: Strand;
  written: string;
  /**
   * Characters need a text element around them. Markers, and what the model does not know, are light:
   * they stand in whatever else is there.
   */
  kind?: "text" | "light" | undefined;
  /** Where it was read; of new characters, the place that they were written at. */
  leaf?: Leaf | undefined;
  /** What it was when it was read. */
  before?: Strand | undefined;
}>;

/**
 * What stands in a paragraph, in order. `sources` are the paragraphs in which it was read; `isReplacing`
 * says that the paragraph takes their place.
 */
export function partsOfParagraph(
  { content }: Paragraph,
  sources: readonly FileParagraph[],
  isReplacing: boolean,
  texts: SourceTexts,
): Part[] {
  const findSource = (record: object) =>
    sources.find((source) => source.knows(recordAsRead(record)));
  const write = (thing: Thing) => serializeParagraphContent(thing, texts);

  const isKept = ({ thing }: Strand) =>
    thing.type === "text"
      ? keptStretchesOf(thing).some(({ source }) => findSource(source))
      : !isMarker(thing) && findSource(thing) !== undefined;
  // A control in which all is new is written whole.
  const strands = takeApart(
    content,
    {},
    (control) => findSource(control) !== undefined && takeApart(control.content).some(isKept),
  );
  const parts = strands.flatMap((strand): Part | readonly Part[] => {
    const { thing } = strand;
    if (thing.type === "text") return partsOfText(thing, strand, findSource);
    const old = recordAsRead(thing);
    const source = findSource(old);
    const kind = isMarker(thing) ? "light" : undefined;
    // Such a marker stands between the blocks, and stays there.
    const isInPlace = isMovedMarker(thing) ? isReplacing : source !== undefined;
    const anew: Part = { strand, written: write(thing), kind };
    const isNewControl =
      thing !== old && (thing.type === "inlineSdt" || thing.type === "simpleField");
    if (!isInPlace || isNewControl) return anew;
    if (thing !== old && thing.type === "complexField") {
      return (source && partsOfField(thing, source, strand)) ?? anew;
    }

    const leaves = sources.flatMap((paragraph) => paragraph.leavesOf(old));
    return leaves.map((leaf): Part => {
      const inFile = leaf.paragraph.textOf(leaf);
      const edit = () =>
        leaf.element?.localName === "drawing"
          ? texts.edit("w:drawing", inFile, write(old), anew.written)
          : anew.written;
      const written = thing === old ? inFile : edit();
      return { strand, written, kind, leaf, before: source?.strandOf(old) };
    });
  });
  return putMarkersBack(parts);
}

/** Markers that stand inside a field in the file are beside it in the model. */
function putMarkersBack(parts: readonly Part[]): Part[] {
  const sorted: Part[] = [];
  for (const part of parts) {
    const isBehind = ({ kind, leaf }: Part) =>
      (kind === "light" || part.kind === "light") &&
      leaf?.paragraph === part.leaf?.paragraph &&
      (leaf?.index ?? 0) > (part.leaf?.index ?? 0);
    sorted.splice(sorted.findLastIndex((other) => !isBehind(other)) + 1, 0, part);
  }
  return sorted;
}

/** The characters that were read, with the new ones between them. */
function partsOfText(
  text: Text,
  strand: Strand,
  findSource: (record: object) => FileParagraph | undefined,
): Part[] {
  const parts: Part[] = [];
  let at = 0;
  const addNew = (to: number, beside: Part | undefined) => {
    const written = escapeXml(text.text.slice(at, to));
    if (written) parts.push({ ...beside, strand, written, kind: "text" });
  };
  for (const { source: old, from, at: start, length } of keptStretchesOf(text)) {
    const source = findSource(old);
    if (!source) continue;
    const before = source.strandOf(old);
    const kept = source
      .cut(old, from, from + length)
      .map((cut): Part => ({ ...cut, strand, kind: "text", before }));
    addNew(start, parts.at(-1) ?? kept[0]);
    parts.push(...kept);
    at = start + length;
  }
  addNew(text.text.length, parts.at(-1));
  return parts;
}

/** A field with the formatting that its result now has; null when the file has another result. */
function partsOfField(field: ComplexField, source: FileParagraph, strand: Strand): Part[] | null {
  const results = new Map<Leaf, Pick<Part, "strand" | "before">>();
  for (const result of takeApart(field.fieldResult)) {
    const { thing } = result;
    if (thing.type === "run") continue; // an empty one
    if (!source.knows(thing)) return null;
    const before = source.strandOf(thing);
    for (const leaf of source.leavesOf(thing)) results.set(leaf, { strand: result, before });
  }
  return source
    .leavesOf(recordAsRead(field))
    .map((leaf) => ({ strand, written: source.textOf(leaf), leaf, ...results.get(leaf) }));
}
