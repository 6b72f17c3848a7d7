import { keptStretchesOf, type Text } from "../../model/keptText";
import type { Paragraph } from "../../model/paragraph";
import { isMovedMarker, recordAsRead } from "../../model/source";
import { type Control, type Strand, takeApart } from "../../model/strands";
import { serializeParagraphContent } from "../write/serializeParagraph";
import { escapeXml } from "../write/xmlText";
import { type FileParagraph, isMarker, type StrandInFile } from "./FileParagraph";
import type { SourceTexts } from "./sourceTexts";

/** A strand, or a piece of one, as it is written. */
export type StrandPart = Readonly<{
  strand: Strand;
  written: string;
  /** Where it was read; of new characters, the place that they were written at. */
  leaf?: StrandInFile | undefined;
}>;

/** The paragraphs in which the content of another was read. */
export type Sources = Readonly<{ paragraphs: readonly FileParagraph[]; texts: SourceTexts }>;

/** What stands in a paragraph, in order. `isReplacing` says that it takes the place of its sources. */
export function partsOfParagraph(
  { content }: Paragraph,
  { paragraphs: sources, texts }: Sources,
  isReplacing: boolean,
): readonly StrandPart[] {
  const findSource = (record: object) =>
    sources.find((source) => source.knows(recordAsRead(record)));
  const isKept = ({ thing }: Strand) =>
    thing.type === "text"
      ? keptStretchesOf(thing).some(({ source }) => findSource(source))
      : !isMarker(thing) && findSource(thing) !== undefined;

  const partsOf = (strand: Strand): StrandPart | readonly StrandPart[] => {
    const { thing } = strand;
    if (thing.type === "text") return partsOfText(thing, strand, findSource);
    const old = recordAsRead(thing);
    const anew: StrandPart = { strand, written: serializeParagraphContent(thing, texts) };
    // A marker that was moved stands between the blocks, and stays there.
    const isInPlace = isMovedMarker(thing) ? isReplacing : findSource(old) !== undefined;
    const isControl = thing.type === "inlineSdt" || thing.type === "simpleField";
    if (!isInPlace || (isControl && thing !== old)) return anew;

    const inFile = sources
      .flatMap((source) => source.leavesOf(old))
      .map((leaf): StrandPart => ({ strand, written: leaf.written, leaf }));
    if (thing.type === "complexField") {
      const results = takeApart(thing.fieldResult);
      const known = results.filter((result) => findSource(result.thing));
      // Other text than the file has would stand in the midst of the field's own.
      if (results.some((one) => one.thing.type !== "run" && !known.includes(one))) return anew;
      return [...inFile, ...known.flatMap(partsOf)].sort((a, b) => startOf(a) - startOf(b));
    }
    if (thing === old) return inFile;
    return inFile.map(({ leaf, written }) => {
      if (leaf?.node?.localName !== "drawing") return { ...anew, leaf };
      const before = serializeParagraphContent(old, texts);
      return { strand, written: texts.edit("w:drawing", written, before, anew.written), leaf };
    });
  };
  // A control in which all is new is written whole.
  const isOpened = (control: Control) =>
    findSource(control) !== undefined && takeApart(control.content).some(isKept);
  return putMarkersBack(takeApart(content, {}, isOpened).flatMap(partsOf));
}

const startOf = ({ leaf }: StrandPart) => leaf?.start ?? 0;

/** Markers that stand inside a field in the file are beside it in the model. */
function putMarkersBack(parts: readonly StrandPart[]): readonly StrandPart[] {
  const sorted: StrandPart[] = [];
  for (const part of parts) {
    const isBehind = (other: StrandPart) =>
      [other, part].every(({ leaf }) => leaf) &&
      [other, part].some(({ strand }) => isMarker(strand.thing)) &&
      startOf(other) > startOf(part);
    sorted.splice(sorted.findLastIndex((other) => !isBehind(other)) + 1, 0, part);
  }
  return sorted;
}

/** The characters that were read, with the new ones between them. */
function partsOfText(
  text: Text,
  strand: Strand,
  findSource: (record: object) => FileParagraph | undefined,
): StrandPart[] {
  const parts: StrandPart[] = [];
  let at = 0;
  const addNew = (to: number, beside: StrandPart | undefined) => {
    const written = escapeXml(text.text.slice(at, to));
    if (written) parts.push({ ...beside, strand, written });
  };
  for (const { source, from, at: start, length } of keptStretchesOf(text)) {
    const kept = findSource(source)?.cut(source, from, from + length) ?? [];
    if (kept.length === 0) continue;
    const known = kept.map((one) => ({ ...one, strand }));
    addNew(start, parts.at(-1) ?? known[0]);
    parts.push(...known);
    at = start + length;
  }
  addNew(text.text.length, parts.at(-1));
  return parts;
}
