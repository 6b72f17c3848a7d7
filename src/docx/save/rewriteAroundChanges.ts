/*
 * Cuts a paragraph's text at the items whose place in it is certain, rewrites the stretches that
 * were edited and joins them with untouched slices of the text. `findPlaces` supplies the cutting
 * points by following the reading of the paragraph again, and keeps them for the next save. Each
 * edited stretch is dressed up as a small paragraph for `rewriteParagraph` and undressed
 * afterwards.
 */
import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import { getChildElements, type XmlElement } from "../../model/read/xml";
import { cutAroundChanges } from "../../model/sameStretches";
import { isMovedMarker, recordAsRead, rememberPredecessor } from "../../model/source";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import { FileParagraph, followReading } from "./FileParagraph";
import { rewriteParagraph } from "./rewriteParagraph";
import type { SourceTexts } from "./sourceTexts";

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
  const { content } = paragraph;
  // Only an item with a known place can begin a stretch, so both ends of a slice are defined,
  // except at the paragraph's own ends.
  const stretches = cutAroundChanges(before.content, content, (item) => places[item] !== undefined);
  const written = stretches.map(({ isSame, from, to, present }) => {
    const [isFirst, isLast] = [from === 0, to === before.content.length];
    // The first slice takes in the start tag and properties, the last one the end tag. Cuts at 120
    // and 200 give 0 to 120, 120 to 200, and 200 to the end, so nothing is lost or doubled.
    const inFile = text.slice(isFirst ? 0 : places[from], isLast ? undefined : places[to]);
    if (isSame) return inFile;
    // Only the first piece carries the paragraph's own properties; on a later one they would be
    // written again in the middle.
    const piece = (whole: Paragraph, items: readonly ParagraphContent[]): Paragraph =>
      isFirst ? { ...whole, content: items } : { type: "paragraph", content: items };
    const old = piece(before, before.content.slice(from, to));
    const edited = piece(paragraph, content.slice(...present));
    // The edited piece is a new object, so it has to be tied to its old form before it is written.
    rememberPredecessor(edited, old);
    const [start, end] = [isFirst ? "" : open, isLast ? "" : close];
    const source = new FileParagraph(old, start + inFile + end, theme);
    const result = rewriteParagraph(edited, [source], texts);
    // Takes off exactly the tags that were lent to the piece. For a root `w:p` these are 5
    // characters in front and 6 behind; the outer ends of the paragraph keep their real tags.
    return result.slice(start.length, result.length - end.length);
  });
  return written.join("");
}

/**
 * Keyed by the paragraph as it was read, which further edits do not replace; an entry goes when
 * that object does.
 */
const knownPlaces = new WeakMap<Paragraph, readonly (number | undefined)[]>();

/** Where each item begins in the text, if all before it stands before that place and all else behind. */
function findPlaces(paragraph: Paragraph, root: XmlElement, theme: Theme) {
  const known = knownPlaces.get(paragraph);
  if (known) return known;
  const { record, startsOf } = followReading(root, theme);
  const children = new Set(getChildElements(root).map(({ start }) => start));
  const read = record.content.values();
  // A moved marker has no counterpart to take from the reading, so it gets no starts and must not
  // advance the iterator, or all later items would be paired wrongly.
  const starts = paragraph.content.map((item) =>
    isMovedMarker(item) ? [] : startsOf(read.next().value),
  );
  // Runs from the end to find the smallest start of each item and those after it: starts of 10,
  // then 30 and 20, then 40 give 10, 20 and 40.
  let behind = Number.POSITIVE_INFINITY;
  const firstBehind = starts
    .toReversed()
    .map((some) => (behind = Math.min(behind, ...some)))
    .reverse();
  let last = 0;
  const places = starts.map((some, index) => {
    const place = Math.min(...some);
    // A cut needs everything earlier to start before it, nothing later to start sooner, and a
    // direct child of the root there, or it would split a wrapping element. If the first item
    // starts at 10 and 50 and the second at 30, the second is no cut, as 50 lies behind it. An
    // item without starts yields infinity and is never one.
    const isCut = last < place && place === firstBehind[index] && children.has(place);
    last = Math.max(last, ...some);
    return isCut ? place : undefined;
  });
  knownPlaces.set(paragraph, places);
  return places;
}
