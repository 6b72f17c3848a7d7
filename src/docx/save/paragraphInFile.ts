import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import { parseParagraph } from "../../model/read/parseParagraph";
import { parseId } from "../../model/read/rangeMarkers";
import type { ReadingTrace } from "../../model/read/readingContext";
import { getChildElements, type XmlElement } from "../../model/read/xml";
import { isMovedMarker } from "../../model/source";
import { type Strand, type Thing, takeApart } from "../../model/strands";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import { type Frame, type Holder, type Leaf, leavesIn } from "./leavesIn";
import { tagsAround } from "./partText";

/** Something that was read, and where it stands. */
export type StrandInFile = Leaf<XmlElement> & Readonly<{ strand: Strand }>;

/** A paragraph as it stands in the file. */
export type ParagraphInFile = Readonly<{
  record: Paragraph;
  frame: Frame;
  /** Where each thing was read. None for one that an element around it says, such as the end of a field. */
  leaves: ReadonlyMap<Thing, readonly StrandInFile[]>;
  /** What the model does not know. */
  rest: readonly Leaf[];
  /** The elements around what the page shows. */
  filled: ReadonlySet<object>;
}>;

/** Finds all that was read from a paragraph in its `text`, which begins at `start` in the file. */
export function findInFile(
  record: Paragraph,
  text: string,
  start: number,
  theme: Theme,
): ParagraphInFile {
  const root = readElement(text);
  const paragraph = open(root, text);
  const all = leavesIn(text, paragraph, (element) =>
    KINDS.has(element.localName) ? open(element, text) : undefined,
  ).map((leaf) => ({ ...leaf, start: start + leaf.start }));
  const rest = new Set(all);
  const byStart = new Map<number, Leaf<XmlElement>[]>();
  for (const leaf of all) {
    for (const element of [leaf.node, leaf.parent]) {
      if (element) byStart.set(element.start, [...(byStart.get(element.start) ?? []), leaf]);
    }
  }
  const marks = all.filter(({ node }) => node?.localName === "commentReference");
  const leaves = new Map<Thing, readonly StrandInFile[]>();
  for (const { strand, starts } of findStrands(record, root, theme)) {
    const { thing } = strand;
    const read = starts.flatMap((one) => byStart.get(one) ?? []);
    // The model knows only the range of a comment: its mark comes and goes with the end of that.
    const own =
      thing.type === "commentRangeEnd"
        ? [...read, ...marks.filter(({ node }) => node && parseId(node) === thing.id)]
        : read;
    const taken = own.filter((leaf) => rest.delete(leaf));
    leaves.set(
      thing,
      taken.map((leaf) => ({ ...leaf, strand })),
    );
  }
  const shown = [...leaves.values()].flat().filter(({ strand }) => !isMarker(strand.thing));
  const filled = new Set(shown.flatMap(({ around }) => around.map(({ owner }) => owner)));
  return { record, frame: paragraph.frame, leaves, rest: [...rest], filled };
}

/** An element with its content, which begins behind its properties. */
function open(element: XmlElement, text: string): Holder<XmlElement> {
  const { contentStart, contentEnd, localName } = element;
  const children = getChildElements(element);
  const properties = children.find((child) => child.localName === `${localName}Pr`);
  const [tag, close] = tagsAround(element, text);
  return {
    frame: {
      tag: tag + text.slice(contentStart, properties?.start ?? contentStart),
      properties: text.slice(properties?.start ?? contentStart, properties?.end ?? contentStart),
      close,
      owner: element,
      kind: KINDS.get(localName),
      content: text.slice(contentStart, contentEnd),
    },
    content: children.filter((child) => child !== properties),
    contentStart: properties?.end ?? contentStart,
    contentEnd,
  };
}

/** The elements that hold others, and what they are in the model. */
const KINDS = new Map<string, Frame["kind"]>(
  Object.entries({
    r: "run",
    t: "text",
    delText: "text",
    hyperlink: "link",
    ins: "change",
    del: "change",
    moveFrom: "change",
    moveTo: "change",
    sdt: "control",
    sdtContent: "control",
    fldSimple: "control",
    smartTag: undefined,
    customXml: undefined,
    dir: undefined,
    bdo: undefined,
  } as const),
);

/** All that was read from a paragraph, and where the elements begin that say it. */
function findStrands(paragraph: Paragraph, root: XmlElement, theme: Theme) {
  const starts = new Map<object, readonly number[]>();
  const startsOf = (read: object | undefined) => (read && starts.get(read)) ?? [];
  const trace: ReadingTrace = {
    read: (read, { start }) => starts.set(read, starts.get(read) ?? [start]),
    join: (read, parts) => starts.set(read, parts.flatMap(startsOf)),
  };
  // Reading it once more gives the same strands, only that this time their elements are followed.
  const twins = strandsIn(parseParagraph(root, { theme, trace }).content).values();
  return strandsIn(paragraph.content)
    .map((strand) => ({
      strand,
      starts: isMovedMarker(strand.thing) ? [] : startsOf(twins.next().value?.thing),
    }))
    .sort((a, b) => Number(isOfRuns(a.strand.thing)) - Number(isOfRuns(b.strand.thing)));
}

/** Down to those of the results of fields. */
const strandsIn = (content: readonly ParagraphContent[]): Strand[] =>
  takeApart(content, {}, () => true).flatMap((strand) =>
    strand.thing.type === "complexField"
      ? [strand, ...takeApart(strand.thing.fieldResult)]
      : strand,
  );

/** The start or end of a range. */
export const isMarker = ({ type }: Thing) => /(Start|End)$/.test(type);

/** Fields, and runs in which nothing was read: of whole runs they have only what nothing else says. */
const isOfRuns = ({ type }: Thing) => type === "complexField" || type === "run";
