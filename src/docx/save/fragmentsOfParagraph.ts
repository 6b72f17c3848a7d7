import { type Control, flattenContent, type Inline, type InlineItem } from "../../model/inlines";
import { keptStretchesOf, type Text } from "../../model/keptText";
import type { Paragraph } from "../../model/paragraph";
import { characterData } from "../../model/read/parseRun";
import { isMovedMarker, recordAsRead } from "../../model/source";
import { serializeParagraphContent } from "../write/serializeParagraph";
import { escapeXml } from "../write/xmlText";
import { type InlineLeaf, isMarker, type ParagraphInFile } from "./paragraphInFile";
import type { SourceTexts } from "./sourceTexts";

/** An inline, or a piece of its text, as it is written. */
export type InlineFragment = Readonly<{
  inline: Inline;
  xml: string;
  /** Where it was read; of new characters, the place that they were written at. */
  leaf?: InlineLeaf | undefined;
}>;

/** Where an item was read; undefined when that was in none of the sources. */
type FindLeaves = (item: InlineItem) => readonly InlineLeaf[] | undefined;

/** The paragraphs in which the content of another was read. */
export type Sources = Readonly<{ paragraphs: readonly ParagraphInFile[]; texts: SourceTexts }>;

/** What stands in a paragraph, in order. `isReplacing` says that it takes the place of its sources. */
export function fragmentsOfParagraph(
  { content }: Paragraph,
  { paragraphs: sources, texts }: Sources,
  isReplacing: boolean,
): readonly InlineFragment[] {
  const findLeaves: FindLeaves = (item) =>
    sources.map(({ leaves }) => leaves.get(item)).find((leaves) => leaves);

  const ofFields = new Set<InlineFragment>();
  const fragmentsOf = (inline: Inline): InlineFragment | readonly InlineFragment[] => {
    const { item } = inline;
    if (item.type === "text") return fragmentsOfText(item, inline, findLeaves);
    const old = recordAsRead(item);
    const anew: InlineFragment = { inline, xml: serializeParagraphContent(item, texts) };
    const leaves = findLeaves(old);
    const isControl = item.type === "inlineSdt" || item.type === "simpleField";
    if (!leaves || (isControl && item !== old)) return anew;
    // Such a marker stands between the blocks, and stays there.
    if (isMovedMarker(item) && !isReplacing) return anew;

    const inFile = leaves.map((leaf): InlineFragment => ({ inline, xml: leaf.xml, leaf }));
    if (item.type === "complexField") {
      const results = flattenContent(item.fieldResult);
      const known = results.filter((result) => findLeaves(recordAsRead(result.item)));
      // Other text than the file has would stand in the midst of the field's own.
      if (results.some((one) => one.item.type !== "run" && !known.includes(one))) return anew;
      const fragments = [...inFile, ...known.flatMap(fragmentsOf)];
      for (const fragment of fragments) ofFields.add(fragment);
      return fragments.sort((a, b) => startOf(a) - startOf(b));
    }
    if (item === old) return inFile;
    return inFile.map(({ leaf, xml }) => {
      if (leaf?.node?.localName !== "drawing") return { ...anew, leaf };
      const before = serializeParagraphContent(old, texts);
      return { inline, xml: texts.edit("w:drawing", xml, before, anew.xml), leaf };
    });
  };
  // A control in which all is new is written whole.
  const isOpened = (control: Control) =>
    flattenContent(control.content)
      .flatMap(({ item }) => (isMarker(item) ? [] : itemsAsRead(item)))
      .flatMap((item) => findLeaves(item) ?? [])
      .some(({ inline }) => inline.control === recordAsRead(control));
  return putMarkersBack(flattenContent(content, {}, isOpened).flatMap(fragmentsOf), ofFields);
}

/** What an item was when it was read: a text may have been several. */
const itemsAsRead = (item: InlineItem): readonly InlineItem[] =>
  item.type === "text" ? keptStretchesOf(item).map(({ source }) => source) : [recordAsRead(item)];

const startOf = ({ leaf }: InlineFragment) => leaf?.start ?? 0;

/** Markers that stand inside a field in the file are beside it in the model. */
function putMarkersBack(
  fragments: readonly InlineFragment[],
  ofFields: ReadonlySet<InlineFragment>,
): readonly InlineFragment[] {
  const sorted: InlineFragment[] = [];
  for (const fragment of fragments) {
    const isBehind = (other: InlineFragment) =>
      [other, fragment].every(({ leaf }) => leaf) &&
      [other, fragment].some(({ inline }) => isMarker(inline.item)) &&
      [other, fragment].some((one) => ofFields.has(one)) &&
      startOf(other) > startOf(fragment);
    sorted.splice(sorted.findLastIndex((other) => !isBehind(other)) + 1, 0, fragment);
  }
  return sorted;
}

/** The characters that were read, with the new ones between them. */
function fragmentsOfText(text: Text, inline: Inline, findLeaves: FindLeaves): InlineFragment[] {
  const fragments: InlineFragment[] = [];
  let at = 0;
  const addNew = (to: number, beside: InlineFragment | undefined) => {
    const xml = escapeXml(text.text.slice(at, to));
    if (xml) fragments.push({ ...beside, inline, xml });
  };
  for (const { source, from, at: start, length } of keptStretchesOf(text)) {
    const kept = cutLeaves(findLeaves(source) ?? [], from, from + length);
    if (kept.length === 0) continue;
    const known = kept.map((one) => ({ ...one, inline }));
    addNew(start, fragments.at(-1) ?? known[0]);
    fragments.push(...known);
    at = start + length;
  }
  addNew(text.text.length, fragments.at(-1));
  return fragments;
}

/** The characters from `from` up to, not including, `to` of a text that stands in `leaves`. */
function cutLeaves(leaves: readonly InlineLeaf[], from: number, to: number) {
  let start = 0;
  return leaves.flatMap((leaf) => {
    const characters = charactersAsWritten(leaf);
    const cut = characters.slice(Math.max(from - start, 0), Math.max(to - start, 0));
    start += characters.length;
    return cut.length > 0 ? { leaf, xml: typeof cut === "string" ? cut : cut.join("") } : [];
  });
}

/** What stands in the file for each character of a text. */
function charactersAsWritten({ xml, parent }: InlineLeaf): string | readonly string[] {
  if (!/[&\r<]/.test(xml)) return xml;
  const plain = parent && xml.includes("<") ? escapeXml(characterData(parent)) : xml;
  return [...plain.matchAll(/&#(x?)(\w+);|&\w+;|\r\n|./gs)].flatMap(([one, isHex, code]) => {
    const isPair = code && Number.parseInt(code, isHex ? 16 : 10) > 0xffff;
    return isPair ? [one, ""] : one;
  });
}
