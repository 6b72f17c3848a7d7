import type { Paragraph, ParagraphContent } from "../model/paragraph";
import { readParagraphSource } from "../model/paragraphSource";
import { parseId } from "../model/rangeMarkers";
import { isMovedMarker, recordAsRead, type SourceStretch } from "../model/source";
import type { Theme } from "../model/theme";
import { findChild, findChildren, type XmlElement } from "../model/xml";
import { carryEditOver } from "./carryEditOver";
import { readElement, startTagAlone } from "./elementParts";
import { type Piece, placePieces } from "./placePieces";
import { rewriteText } from "./rewriteText";
import {
  serializeParagraphContent,
  serializePropertiesOf,
  startOfParagraph,
} from "./serializeParagraph";
import type { SourceTexts } from "./sourceTexts";
import { element } from "./xmlText";

/** Writes what an edit made of the paragraph that was read from `text`. What it left alone stays. */
export function rewriteParagraph(
  paragraph: Paragraph,
  text: string,
  theme: Theme,
  texts: SourceTexts,
): string {
  const before = recordAsRead(paragraph);
  const root = readElement(text);
  const { stretches, groups } = addTextsOf(before, text, theme, texts);
  const marks = findCommentMarks(before, root);
  const markStarts = new Set([...marks.values()].map(({ start }) => start));
  const isMark = (place: SourceStretch | undefined) => markStarts.has(place?.start ?? -1);
  const content = paragraph.content.filter((item) => !isMark(stretches.get(item)));
  texts.claim(content.filter((item) => stretches.has(item)));

  const properties = findChild(root, "pPr");
  const pieces: Piece[] = [{ text: serializePropertiesOf(paragraph, texts), place: properties }];
  for (let index = 0; index < content.length; ) {
    const item = content[index]!;
    const place = stretches.get(recordAsRead(item));
    const items = place && groups.get(place);
    const present = content.slice(index, index + (items?.length ?? 1));
    const kept = items && rewriteText({ text, root, place, items }, present);
    const edited = items?.filter((old, at) => old !== present[at]) ?? [];
    if (kept !== undefined && texts.claim(edited)) {
      pieces.push({ text: kept, place });
      index += present.length;
      continue;
    }
    index++;
    if (isMovedMarker(item)) continue;
    const hasMark = item.type === "commentRangeEnd" && marks.has(item.id);
    const written = hasMark
      ? element("w:commentRangeEnd", { "w:id": item.id })
      : serializeParagraphContent(item, texts);
    pieces.push({ text: written, place: items && place });
  }

  const ends = new Set(content.map((item) => item.type === "commentRangeEnd" && item.id));
  const lostMarks = [...marks].flatMap(([id, mark]) => (ends.has(id) ? [] : mark));
  const places = [...groups.keys()].filter((place) => !isMark(place));
  const span = {
    start: root.contentStart,
    end: root.contentEnd,
    replaced: [properties ?? [], places, lostMarks].flat().sort((a, b) => a.start - b.start),
  };
  const startTag = carryEditOver(
    root.name,
    startTagAlone(text, root),
    `${startOfParagraph(before)}/>`,
    `${startOfParagraph(paragraph)}/>`,
  ).slice(0, -"/>".length);
  return `${startTag}>${placePieces(text, span, pieces).join("")}</${root.name}>`;
}

/** Makes the text of a paragraph known, and those of all that stands in it. */
export function addTextsOf(paragraph: Paragraph, text: string, theme: Theme, texts: SourceTexts) {
  const stretches = readParagraphSource(paragraph, text, theme);
  const groups = groupByStretch(paragraph.content, stretches);
  texts.add(paragraph, text);
  for (const [record, stretch] of stretches) {
    const group = groups.get(stretch) ?? [record];
    // Of the pieces of one content control the first keeps what the control says of itself.
    const isControl = record === group.find((item) => "type" in item && item.type === "inlineSdt");
    if (group.length === 1 || isControl) texts.add(record, text.slice(stretch.start, stretch.end));
  }
  return { stretches, groups };
}

/** The items that only together stand for their stretch, as a link does that was cut by a change. */
function groupByStretch(
  items: readonly ParagraphContent[],
  stretches: ReadonlyMap<object, SourceStretch>,
): ReadonlyMap<SourceStretch, readonly ParagraphContent[]> {
  const groups = new Map<SourceStretch, ParagraphContent[]>();
  for (const item of items) {
    const stretch = stretches.get(item);
    if (stretch) groups.set(stretch, [...(groups.get(stretch) ?? []), item]);
  }
  return groups;
}

/**
 * The runs that show where a comment is, by its id. The model knows only the range of a comment: the
 * mark comes and goes with the end of that.
 */
function findCommentMarks({ content }: Paragraph, root: XmlElement) {
  const ends = new Set(content.map((item) => item.type === "commentRangeEnd" && item.id));
  const marks = new Map<number, XmlElement>();
  for (const run of findChildren(root, "r")) {
    const reference = findChild(run, "commentReference");
    if (reference && ends.has(parseId(reference))) marks.set(parseId(reference), run);
  }
  return marks;
}
