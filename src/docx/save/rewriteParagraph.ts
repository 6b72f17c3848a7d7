import {
  type CommentRangeMarker,
  isCommentRangeMarker,
  type Paragraph,
  type ParagraphContent,
} from "../../model/paragraph";
import { readParagraphSource } from "../../model/read/paragraphSource";
import { parseId } from "../../model/read/rangeMarkers";
import { findChild, getChildElements, type XmlElement } from "../../model/read/xml";
import { isMovedMarker, recordAsRead, type SourceStretch } from "../../model/source";
import type { Theme } from "../../model/theme";
import { readElement, runsIn, startTagAlone } from "../write/elementParts";
import {
  serializeParagraphContent,
  serializePropertiesOf,
  startOfParagraph,
} from "../write/serializeParagraph";
import { element } from "../write/xmlText";
import { carryEditOver } from "./carryEditOver";
import { placePieces, type TextPiece } from "./placePieces";
import { rewriteText } from "./rewriteText";
import type { SourceTexts } from "./sourceTexts";
import { withoutComments } from "./withoutComments";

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
  const markStarts = new Set([...marks.values()].filter(isOnlyMark).map(({ start }) => start));
  const isMark = (place: SourceStretch | undefined) => markStarts.has(place?.start ?? -1);
  const content = paragraph.content.filter((item) => !isMark(stretches.get(item)));
  texts.claim(content.filter((item) => stretches.has(item)));

  const isLost = ({ type, id }: CommentRangeMarker) => {
    const isIt = (item: ParagraphContent) =>
      isCommentRangeMarker(item) && item.type === type && item.id === id;
    return before.content.some(isIt) && !paragraph.content.some(isIt);
  };

  const properties = findChild(root, "pPr");
  const pieces: TextPiece[] = [
    { text: serializePropertiesOf(paragraph, texts), place: properties },
  ];
  for (let index = 0; index < content.length; ) {
    const item = content[index]!;
    const place = stretches.get(recordAsRead(item));
    const items =
      place && groups.get(place)?.filter((old) => !(isCommentRangeMarker(old) && isLost(old)));
    const present = content.slice(index, index + (items?.length ?? 1));
    const kept =
      place && items?.length ? rewriteText({ text, root, place, items }, present) : undefined;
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

  const places = [...groups.keys()].filter((place) => !isMark(place));
  const span = {
    start: root.contentStart,
    end: root.contentEnd,
    replaced: [properties ?? [], places].flat().sort((a, b) => a.start - b.start),
  };
  const startTag = carryEditOver(
    root.name,
    startTagAlone(text, root),
    `${startOfParagraph(before)}/>`,
    `${startOfParagraph(paragraph)}/>`,
  ).slice(0, -"/>".length);
  const written = placePieces(text, span, pieces).join("");
  return `${startTag}>${withoutComments(written, isLost)}</${root.name}>`;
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
  for (const run of runsIn(root)) {
    const reference = findChild(run, "commentReference");
    if (reference && ends.has(parseId(reference))) marks.set(parseId(reference), run);
  }
  return marks;
}

const isOnlyMark = (run: XmlElement) =>
  getChildElements(run).every(({ localName }) => /^(rPr|commentReference)$/.test(localName));
