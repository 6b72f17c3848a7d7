import { keptStretchesOf, type Text } from "../../model/keptText";
import type { Paragraph } from "../../model/paragraph";
import { isMovedMarker, recordAsRead } from "../../model/source";
import { type Control, type Strand, takeApart } from "../../model/strands";
import { serializeParagraphContent } from "../write/serializeParagraph";
import { escapeXml } from "../write/xmlText";
import { type FileParagraph, isMarker, type Place } from "./FileParagraph";
import type { SourceTexts } from "./sourceTexts";

/** A strand, or a piece of one, as it is written. */
export type Part = Readonly<{
  strand: Strand;
  written: string;
  /** Where it was read; of new characters, the place that they were written at. */
  place?: Place | undefined;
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
  const isKept = ({ thing }: Strand) =>
    thing.type === "text"
      ? keptStretchesOf(thing).some(({ source }) => findSource(source))
      : !isMarker(thing) && findSource(thing) !== undefined;

  const partsOf = (strand: Strand): Part | readonly Part[] => {
    const { thing } = strand;
    if (thing.type === "text") return partsOfText(thing, strand, findSource);
    const old = recordAsRead(thing);
    const anew: Part = { strand, written: serializeParagraphContent(thing, texts) };
    // A marker that was moved stands between the blocks, and stays there.
    const isInPlace = isMovedMarker(thing) ? isReplacing : findSource(old) !== undefined;
    const isControl = thing.type === "inlineSdt" || thing.type === "simpleField";
    if (!isInPlace || (isControl && thing !== old)) return anew;

    const places = sources.flatMap((source) => source.placesOf(old));
    const inFile = ({ paragraph, element }: Place) => paragraph.textOf(element);
    if (thing.type === "complexField") {
      const results = takeApart(thing.fieldResult);
      const known = results.filter((result) => findSource(result.thing));
      // Other text than the file has would stand in the midst of the field's own.
      if (results.some((one) => one.thing.type !== "run" && !known.includes(one))) return anew;
      const own = places.map((place): Part => ({ strand, written: inFile(place), place }));
      return [...own, ...known.flatMap(partsOf)].sort((a, b) => startOf(a) - startOf(b));
    }
    return places.map((place): Part => {
      if (thing === old) return { strand, written: inFile(place), place };
      if (place.element.localName !== "drawing") return { ...anew, place };
      const before = serializeParagraphContent(old, texts);
      return {
        strand,
        written: texts.edit("w:drawing", inFile(place), before, anew.written),
        place,
      };
    });
  };
  // A control in which all is new is written whole.
  const isOpened = (control: Control) =>
    findSource(control) !== undefined && takeApart(control.content).some(isKept);
  return putMarkersBack(takeApart(content, {}, isOpened).flatMap(partsOf));
}

const startOf = ({ place }: Part) => place?.element.start ?? 0;

/** Markers that stand inside a field in the file are beside it in the model. */
function putMarkersBack(parts: readonly Part[]): Part[] {
  const sorted: Part[] = [];
  for (const part of parts) {
    const isBehind = (other: Part) =>
      (isMarker(other.strand.thing) || isMarker(part.strand.thing)) &&
      other.place?.paragraph === part.place?.paragraph &&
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
): Part[] {
  const parts: Part[] = [];
  let at = 0;
  const addNew = (to: number, beside: Part | undefined) => {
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
