import { flattenContent, type Inline, type InlineItem } from "../../model/inlines";
import type { Paragraph, ParagraphContent, TrackedChange } from "../../model/paragraph";
import { parseParagraph } from "../../model/read/parseParagraph";
import { parseId } from "../../model/read/rangeMarkers";
import type { ReadingTrace } from "../../model/read/readingContext";
import { getChildElements, type XmlElement } from "../../model/read/xml";
import { isMovedMarker } from "../../model/source";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import type { Unmodelled } from "./joinFragments";
import { type Container, type Leaf, leavesIn, type Wrapper } from "./leavesIn";
import { tagsAround } from "./partText";

/** Where an inline was read. */
export type InlineLeaf = Leaf<XmlElement> & Readonly<{ inline: Inline }>;

/** A paragraph as it stands in the file. */
export type ParagraphInFile = Readonly<{
  record: Paragraph;
  wrapper: Wrapper;
  /** Where each item was read. None for one that an element around it says, such as the end of a field. */
  leaves: ReadonlyMap<InlineItem, readonly InlineLeaf[]>;
  /** The tracked changes by the elements that say them. */
  changes: ReadonlyMap<object, TrackedChange>;
  unmodelled: Unmodelled;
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
  const unread = new Set(all);
  const byStart = new Map<number, Leaf<XmlElement>[]>();
  for (const leaf of all) {
    for (const element of [leaf.node, leaf.parent]) {
      if (element) byStart.set(element.start, [...(byStart.get(element.start) ?? []), leaf]);
    }
  }
  const marks = all.filter(({ node }) => node?.localName === "commentReference");
  const leaves = new Map<InlineItem, readonly InlineLeaf[]>();
  const changes = new Map<object, TrackedChange>();
  for (const { inline, starts } of findInlines(record, root, theme)) {
    const { item } = inline;
    const read = starts.flatMap((one) => byStart.get(one) ?? []);
    for (const { wrappers } of read) {
      const around = wrappers.filter(({ kind }) => kind === "change");
      for (const [depth, change] of (inline.changes ?? []).entries()) {
        if (around[depth]) changes.set(around[depth].owner, change);
      }
    }
    // The model knows only the range of a comment: its mark comes and goes with the end of that.
    const own =
      item.type === "commentRangeEnd"
        ? [...read, ...marks.filter(({ node }) => node && parseId(node) === item.id)]
        : read;
    const taken = own.filter((leaf) => unread.delete(leaf));
    leaves.set(
      item,
      taken.map((leaf) => ({ ...leaf, inline })),
    );
  }
  const shown = [...leaves.values()].flat().filter(({ inline }) => !isMarker(inline.item));
  const knownOwners = new Set(shown.flatMap(({ wrappers }) => wrappers.map(({ owner }) => owner)));
  const unmodelled = { leaves: [...unread], knownOwners };
  return { record, wrapper: paragraph.wrapper, leaves, changes, unmodelled };
}

/** An element with its content, which begins behind its properties. */
function open(element: XmlElement, text: string): Container<XmlElement> {
  const { contentStart, contentEnd, localName } = element;
  const children = getChildElements(element);
  const properties = children.find((child) => child.localName === `${localName}Pr`);
  const [startTag, endTag] = tagsAround(element, text);
  return {
    wrapper: {
      startTag: startTag + text.slice(contentStart, properties?.start ?? contentStart),
      properties: text.slice(properties?.start ?? contentStart, properties?.end ?? contentStart),
      endTag,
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
const KINDS = new Map<string, Wrapper["kind"]>(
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
function findInlines(paragraph: Paragraph, root: XmlElement, theme: Theme) {
  const starts = new Map<object, readonly number[]>();
  const startsOf = (read: object | undefined) => (read && starts.get(read)) ?? [];
  const trace: ReadingTrace = {
    read: (read, { start }) => starts.set(read, starts.get(read) ?? [start]),
    join: (read, parts) => starts.set(read, parts.flatMap(startsOf)),
  };
  // Reading it once more gives the same inlines, only that this time their elements are followed.
  const twins = inlinesIn(parseParagraph(root, { theme, trace }).content).values();
  return inlinesIn(paragraph.content)
    .map((inline) => ({
      inline,
      starts: isMovedMarker(inline.item) ? [] : startsOf(twins.next().value?.item),
    }))
    .sort((a, b) => Number(isOfRuns(a.inline.item)) - Number(isOfRuns(b.inline.item)));
}

/** Down to those of the results of fields. */
const inlinesIn = (content: readonly ParagraphContent[]): Inline[] =>
  flattenContent(content, {}, () => true).flatMap((inline) =>
    inline.item.type === "complexField"
      ? [inline, ...flattenContent(inline.item.fieldResult)]
      : inline,
  );

/** The start or end of a range. */
export const isMarker = ({ type }: InlineItem) => /(Start|End)$/.test(type);

/** Fields, and runs in which nothing was read: of whole runs they have only what nothing else says. */
const isOfRuns = ({ type }: InlineItem) => type === "complexField" || type === "run";
