import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import { getChildElements, type XmlElement } from "../../model/read/xml";
import { findSameStretches } from "../../model/sameStretches";
import { isMovedMarker, recordAsRead, rememberPredecessor } from "../../model/source";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import { FileParagraph, followReading } from "./FileParagraph";
import { rewriteParagraph } from "./rewriteParagraph";
import type { SourceTexts } from "./sourceTexts";

/** So many items on either side of a change are written with it. */
const NEIGHBOURS = 20;

/**
 * Writes a paragraph back into its text. A whole book can stand in one: only the pieces in which something
 * was changed are written, each like a paragraph of its own, and all else is copied.
 */
export function rewriteAroundChanges(
  paragraph: Paragraph,
  text: string,
  theme: Theme,
  texts: SourceTexts,
): string {
  const before = recordAsRead(paragraph);
  const root = readElement(text);
  const places = findPlaces(before, root, theme);
  const [open, close] = [`<${root.name}>`, `</${root.name}>`];
  const findCut = (item: number, step: 1 | -1) => {
    let cut = item;
    while (places[cut] === undefined && cut >= 0 && cut < places.length) cut += step;
    return { item: cut, place: places[cut] ?? 0 };
  };
  const written: string[] = [];
  let done = { item: 0, present: 0, place: 0 };
  const writeUpTo = (item: number, present: number, place: number) => {
    const [isFirst, isLast] = [done.place === 0, place === text.length];
    const inFile = [isFirst ? "" : open, text.slice(done.place, place), isLast ? "" : close].join(
      "",
    );
    const piece = (whole: Paragraph, content: readonly ParagraphContent[]): Paragraph =>
      isFirst ? { ...whole, content } : { type: "paragraph", content };
    const old = piece(before, before.content.slice(done.item, item));
    const edited = piece(paragraph, paragraph.content.slice(done.present, present));
    rememberPredecessor(edited, old);
    const result = rewriteParagraph(edited, [new FileParagraph(old, inFile, theme)], texts);
    written.push(result.slice(isFirst ? 0 : open.length, isLast ? undefined : -close.length));
  };
  for (const { from, to, shift } of findSameStretches(before.content, paragraph.content)) {
    const start = findCut(from + NEIGHBOURS, 1);
    const end = findCut(to - NEIGHBOURS, -1);
    if (start.item >= end.item) continue;
    writeUpTo(start.item, start.item + shift, start.place);
    written.push(text.slice(start.place, end.place));
    done = { ...end, present: end.item + shift };
  }
  writeUpTo(before.content.length, paragraph.content.length, text.length);
  return written.join("");
}

const knownPlaces = new WeakMap<Paragraph, readonly (number | undefined)[]>();

/** Where each item begins in the text, if all before it stands before that place and all else behind. */
function findPlaces(paragraph: Paragraph, root: XmlElement, theme: Theme) {
  const known = knownPlaces.get(paragraph);
  if (known) return known;
  const { record, startsOf } = followReading(root, theme);
  const children = new Set(getChildElements(root).map(({ start }) => start));
  const read = record.content.values();
  const starts = paragraph.content.map((item) =>
    isMovedMarker(item) ? [] : startsOf(read.next().value),
  );
  let behind = Number.POSITIVE_INFINITY;
  const firstBehind = starts
    .toReversed()
    .map((some) => (behind = Math.min(behind, ...some)))
    .reverse();
  let last = 0;
  const places = starts.map((some, index) => {
    const place = Math.min(...some);
    const isCut = last < place && place === firstBehind[index] && children.has(place);
    last = Math.max(last, ...some);
    return isCut ? place : undefined;
  });
  knownPlaces.set(paragraph, places);
  return places;
}
