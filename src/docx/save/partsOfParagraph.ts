import { keptStretchesOf, type Text } from "../../model/keptText";
import type { Paragraph } from "../../model/paragraph";
import { characterData } from "../../model/read/parseRun";
import { isMovedMarker, recordAsRead } from "../../model/source";
import { type Control, type Strand, type Thing, takeApart } from "../../model/strands";
import { serializeParagraphContent } from "../write/serializeParagraph";
import { escapeXml } from "../write/xmlText";
import { isMarker, type ParagraphInFile, type StrandInFile } from "./paragraphInFile";
import type { SourceTexts } from "./sourceTexts";

/** A strand, or a piece of one, as it is written. */
export type StrandPart = Readonly<{
  strand: Strand;
  written: string;
  /** Where it was read; of new characters, the place that they were written at. */
  leaf?: StrandInFile | undefined;
}>;

/** Where a thing was read; undefined when that was in none of the sources. */
type FindLeaves = (thing: Thing) => readonly StrandInFile[] | undefined;

/** The paragraphs in which the content of another was read. */
export type Sources = Readonly<{ paragraphs: readonly ParagraphInFile[]; texts: SourceTexts }>;

/** What stands in a paragraph, in order. `isReplacing` says that it takes the place of its sources. */
export function partsOfParagraph(
  { content }: Paragraph,
  { paragraphs: sources, texts }: Sources,
  isReplacing: boolean,
): readonly StrandPart[] {
  const findLeaves: FindLeaves = (thing) =>
    sources.map(({ leaves }) => leaves.get(thing)).find((leaves) => leaves);

  const partsOf = (strand: Strand): StrandPart | readonly StrandPart[] => {
    const { thing } = strand;
    if (thing.type === "text") return partsOfText(thing, strand, findLeaves);
    const old = recordAsRead(thing);
    const anew: StrandPart = { strand, written: serializeParagraphContent(thing, texts) };
    const leaves = findLeaves(old);
    const isControl = thing.type === "inlineSdt" || thing.type === "simpleField";
    if (!leaves || (isControl && thing !== old)) return anew;
    // Such a marker stands between the blocks, and stays there.
    if (isMovedMarker(thing) && !isReplacing) return anew;

    const inFile = leaves.map((leaf): StrandPart => ({ strand, written: leaf.written, leaf }));
    if (thing.type === "complexField") {
      const results = takeApart(thing.fieldResult);
      const known = results.filter((result) => findLeaves(recordAsRead(result.thing)));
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
    takeApart(control.content)
      .flatMap(({ thing }) => (isMarker(thing) ? [] : thingsAsRead(thing)))
      .flatMap((thing) => findLeaves(thing) ?? [])
      .some(({ strand }) => strand.control === recordAsRead(control));
  return putMarkersBack(takeApart(content, {}, isOpened).flatMap(partsOf));
}

/** What a thing was when it was read: a text may have been several. */
const thingsAsRead = (thing: Thing): readonly Thing[] =>
  thing.type === "text"
    ? keptStretchesOf(thing).map(({ source }) => source)
    : [recordAsRead(thing)];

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
function partsOfText(text: Text, strand: Strand, findLeaves: FindLeaves): StrandPart[] {
  const parts: StrandPart[] = [];
  let at = 0;
  const addNew = (to: number, beside: StrandPart | undefined) => {
    const written = escapeXml(text.text.slice(at, to));
    if (written) parts.push({ ...beside, strand, written });
  };
  for (const { source, from, at: start, length } of keptStretchesOf(text)) {
    const kept = cutLeaves(findLeaves(source) ?? [], from, from + length);
    if (kept.length === 0) continue;
    const known = kept.map((one) => ({ ...one, strand }));
    addNew(start, parts.at(-1) ?? known[0]);
    parts.push(...known);
    at = start + length;
  }
  addNew(text.text.length, parts.at(-1));
  return parts;
}

/** The characters from `from` up to, not including, `to` of a text that stands in `leaves`. */
function cutLeaves(leaves: readonly StrandInFile[], from: number, to: number) {
  let start = 0;
  return leaves.flatMap((leaf) => {
    const characters = charactersAsWritten(leaf);
    const cut = characters.slice(Math.max(from - start, 0), Math.max(to - start, 0));
    start += characters.length;
    return cut.length > 0 ? { leaf, written: typeof cut === "string" ? cut : cut.join("") } : [];
  });
}

/** What stands in the file for each character of a text. */
function charactersAsWritten({ written, parent }: StrandInFile): string | readonly string[] {
  if (!/[&\r<]/.test(written)) return written;
  const plain = parent && written.includes("<") ? escapeXml(characterData(parent)) : written;
  return [...plain.matchAll(/&#(x?)(\w+);|&\w+;|\r\n|./gs)].flatMap(([one, isHex, code]) => {
    const isPair = code && Number.parseInt(code, isHex ? 16 : 10) > 0xffff;
    return isPair ? [one, ""] : one;
  });
}
