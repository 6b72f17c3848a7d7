import type { Text } from "../../model/keptText";
import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import { parseParagraph } from "../../model/read/parseParagraph";
import { characterData } from "../../model/read/parseRun";
import { parseId } from "../../model/read/rangeMarkers";
import type { ReadingTrace } from "../../model/read/readingContext";
import { getChildElements, type XmlElement } from "../../model/read/xml";
import { isMovedMarker } from "../../model/source";
import { type Strand, type Thing, takeApart } from "../../model/strands";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import { escapeXml } from "../write/xmlText";
import { type Frame, type Holder, type Leaf, leavesIn } from "./leavesIn";
import { tagsAround } from "./partText";

/** Something that was read, and where it stands. */
export type StrandInFile = Leaf<XmlElement> & Readonly<{ strand: Strand }>;

/** A paragraph as it stands in the file, and where in it each thing was read. */
export class FileParagraph {
  readonly frame: Frame;
  /** What the model does not know. */
  readonly rest: readonly Leaf[];
  /** The elements around what the page shows. */
  readonly filled = new Set<object>();
  /** Where the elements begin that a record was read from. */
  readonly #starts: ReadonlyMap<object, readonly number[]>;
  readonly #leaves = new Map<Thing, readonly StrandInFile[]>();

  /** Its text begins at `start` in the file. */
  constructor(
    readonly record: Paragraph,
    text: string,
    start: number,
    theme: Theme,
  ) {
    const root = readElement(text);
    const paragraph = open(root, text);
    this.frame = paragraph.frame;
    const leaves = leavesIn(text, paragraph, (element) =>
      KINDS.has(element.localName) ? open(element, text) : undefined,
    ).map((leaf) => ({ ...leaf, start: start + leaf.start }));
    this.#starts = findStarts(record, root, theme);
    const free = new Set(leaves);
    const byStart = new Map<number, Leaf<XmlElement>[]>();
    for (const leaf of leaves) {
      for (const element of [leaf.node, leaf.parent]) {
        if (element) byStart.set(element.start, [...(byStart.get(element.start) ?? []), leaf]);
      }
    }
    const marks = leaves.filter(({ node }) => node?.localName === "commentReference");
    // Last come those that have of whole runs only what nothing else was read from.
    const inOrder = strandsIn(record.content).sort(
      (a, b) => Number(isOfRuns(a.thing)) - Number(isOfRuns(b.thing)),
    );
    for (const strand of inOrder) {
      const { thing } = strand;
      const read = this.#starts.get(thing)?.flatMap((one) => byStart.get(one) ?? []) ?? [];
      // The model knows only the range of a comment: its mark comes and goes with the end of that.
      const own =
        thing.type === "commentRangeEnd"
          ? [...read, ...marks.filter(({ node }) => node && parseId(node) === thing.id)]
          : read;
      const taken = own.filter((leaf) => free.delete(leaf));
      this.#leaves.set(
        thing,
        taken.map((leaf) => ({ ...leaf, strand })),
      );
      if (isMarker(thing)) continue;
      for (const { owner } of taken.flatMap(({ around }) => around)) this.filled.add(owner);
    }
    this.rest = [...free];
  }

  /** Whether a record was read from here. */
  knows(record: object): boolean {
    return this.#starts.has(record);
  }

  /** None for a thing that an element around it says, such as the end of a simple field. */
  leavesOf(thing: Thing): readonly StrandInFile[] {
    return this.#leaves.get(thing) ?? [];
  }

  /** The characters of a text from `from` up to, not including, `to`, as they are written. */
  cut(text: Text, from: number, to: number): Readonly<{ leaf: StrandInFile; written: string }>[] {
    let start = 0;
    return this.leavesOf(text).flatMap((leaf) => {
      const characters = charactersAsWritten(leaf);
      const cut = characters.slice(Math.max(from - start, 0), Math.max(to - start, 0));
      start += characters.length;
      if (cut.length === 0) return [];
      return { leaf, written: typeof cut === "string" ? cut : cut.join("") };
    });
  }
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

/** Where the elements begin that each record of a paragraph was read from. */
function findStarts(paragraph: Paragraph, root: XmlElement, theme: Theme) {
  const starts = new Map<object, readonly number[]>();
  const startsOf = (read: object | undefined) => (read && starts.get(read)) ?? [];
  const trace: ReadingTrace = {
    read: (read, { start }) => starts.set(read, starts.get(read) ?? [start]),
    join: (read, parts) => starts.set(read, parts.flatMap(startsOf)),
  };
  // Reading it once more gives the same strands, only that this time their elements are followed.
  const twins = strandsIn(parseParagraph(root, { theme, trace }).content);
  const strands = strandsIn(paragraph.content.filter((item) => !isMovedMarker(item)));
  for (const [index, strand] of strands.entries()) {
    for (const key of ["control", "link", "change", "run", "thing"] as const) {
      if (strand[key]) starts.set(strand[key], startsOf(twins[index]?.[key]));
    }
  }
  return starts;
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

/** Fields, and runs in which nothing was read. */
const isOfRuns = ({ type }: Thing) => type === "complexField" || type === "run";

/** What stands in the file for each character of a text. */
function charactersAsWritten({ written, parent }: Leaf<XmlElement>): string | readonly string[] {
  if (!/[&\r<]/.test(written)) return written;
  const plain = parent && written.includes("<") ? escapeXml(characterData(parent)) : written;
  return [...plain.matchAll(/&#(x?)(\w+);|&\w+;|\r\n|./gs)].flatMap(([one, isHex, code]) => {
    const isPair = code && Number.parseInt(code, isHex ? 16 : 10) > 0xffff;
    return isPair ? [one, ""] : one;
  });
}
