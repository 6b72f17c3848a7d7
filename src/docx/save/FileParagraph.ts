import type { Text } from "../../model/keptText";
import type { Paragraph, ParagraphContent, Run } from "../../model/paragraph";
import { parseParagraph } from "../../model/read/parseParagraph";
import { characterData } from "../../model/read/parseRun";
import { parseId } from "../../model/read/rangeMarkers";
import { findChild, getChildElements, type XmlElement } from "../../model/read/xml";
import { isMovedMarker, type SourceStretch } from "../../model/source";
import { type Strand, type Thing, takeApart } from "../../model/strands";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import { escapeXml } from "../write/xmlText";
import type { Frame } from "./fillFrames";
import { tagsAround } from "./partText";

/** An element in the file, and the strand that was read from it. */
export type Place = Readonly<{ paragraph: FileParagraph; element: XmlElement; before: Strand }>;

/** A paragraph as it stands in the file, and where in it each thing was read. */
export class FileParagraph {
  readonly root: XmlElement;
  /** The elements that something was read from, and those around them. */
  readonly known = new Set<object>();
  readonly #elements = new Map<object, readonly XmlElement[]>();
  readonly #places = new Map<Thing, readonly Place[]>();

  constructor(
    readonly record: Paragraph,
    readonly text: string,
    theme: Theme,
  ) {
    this.root = readElement(text);
    const all = elementsIn(this.root);
    const byStart = new Map(all.map((element) => [element.start, element]));
    // Reading it once more gives the same strands, only that this time their elements are followed.
    const { record: twin, startsOf } = followReading(this.root, theme);
    const twins = strandsIn(twin.content);
    const strands = strandsIn(record.content.filter((item) => !isMovedMarker(item)));
    for (const [index, strand] of strands.entries()) {
      for (const key of ["control", "link", "change", "run", "thing"] as const) {
        const elements = startsOf(twins[index]?.[key]).flatMap((start) => byStart.get(start) ?? []);
        if (strand[key]) this.#elements.set(strand[key], elements);
      }
    }
    // Last come those that have of whole runs only what nothing else was read from.
    const inOrder = strandsIn(record.content).sort(
      (a, b) => Number(isOfRuns(a.thing)) - Number(isOfRuns(b.thing)),
    );
    for (const before of inOrder) {
      const { thing } = before;
      const elements = new Set(elementsOf(thing, this.#elements.get(thing) ?? [], all));
      const free = [...elements].filter((element) => !this.known.has(element));
      this.#places.set(
        thing,
        free.map((element) => ({ paragraph: this, element, before })),
      );
      for (const element of free) {
        for (const one of [element, ...elementsAround(element)]) this.known.add(one);
      }
    }
  }

  /** Whether a record was read from here. */
  knows(record: object): boolean {
    return this.#elements.has(record);
  }

  /** None for a thing that an element around it says, such as the end of a simple field. */
  placesOf(thing: Thing): readonly Place[] {
    return this.#places.get(thing) ?? [];
  }

  textOf({ start, end }: SourceStretch): string {
    return this.text.slice(start, end);
  }

  /** The characters of a text from `from` up to, not including, `to`, as they are written. */
  cut(text: Text, from: number, to: number): Readonly<{ place: Place; written: string }>[] {
    let start = 0;
    return this.placesOf(text).flatMap((place) => {
      const characters = charactersAsWritten(this.text, place.element);
      const cut = characters.slice(Math.max(from - start, 0), Math.max(to - start, 0));
      start += characters.length;
      if (cut.length === 0) return [];
      return { place, written: typeof cut === "string" ? cut : cut.join("") };
    });
  }

  propertiesOf(element: XmlElement): XmlElement | undefined {
    return findChild(element, `${element.localName}Pr`);
  }

  /** The element of a run, or of its first part where the file has cut it. */
  elementOf(run: Run): XmlElement | undefined {
    return this.#elements.get(run)?.[0];
  }

  /** An element as it stands here, but for what an edit made of its properties. */
  frameOf(element: XmlElement, edited?: string): Frame {
    const [tag, close] = tagsAround(element, this.text);
    const { contentStart, contentEnd } = element;
    const properties = this.propertiesOf(element) ?? { start: contentStart, end: contentStart };
    const before = this.text.slice(contentStart, properties.start);
    const open = tag + before + (edited ?? this.textOf(properties));
    const frame = {
      open,
      close,
      owner: element,
      inFile: { paragraph: this, element, from: properties.end },
    };
    return isText(element)
      ? { ...frame, characters: this.text.slice(contentStart, contentEnd) }
      : frame;
  }
}

/** Reads a paragraph, and tells where the elements begin that each of its records was read from. */
export function followReading(root: XmlElement, theme: Theme) {
  const starts = new Map<object, readonly number[]>();
  const startsOf = (read: object | undefined) => (read && starts.get(read)) ?? [];
  const record = parseParagraph(root, {
    theme,
    trace: {
      read: (read, { start }) => starts.set(read, starts.get(read) ?? [start]),
      join: (read, parts) => starts.set(read, parts.flatMap(startsOf)),
    },
  });
  return { record, startsOf };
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

export const isText = ({ localName }: XmlElement) => localName === "t" || localName === "delText";

/** The elements around another, the outermost first, without the paragraph. */
export const elementsAround = ({ parent }: XmlElement): readonly XmlElement[] =>
  parent?.parent ? [...elementsAround(parent), parent] : [];

const HOLDERS = new Set(
  `p r hyperlink fldSimple sdt sdtContent ins del moveFrom moveTo smartTag customXml dir
    bdo`.split(/\s+/),
);

const elementsIn = (parent: XmlElement): readonly XmlElement[] =>
  HOLDERS.has(parent.localName)
    ? getChildElements(parent).flatMap((child) => [child, ...elementsIn(child)])
    : [];

/** Fields, and runs in which nothing was read. */
const isOfRuns = ({ type }: Thing) => type === "complexField" || type === "run";

/** The elements that say a thing; `read` are those that the record itself was read from. */
function elementsOf(thing: Thing, read: readonly XmlElement[], all: readonly XmlElement[]) {
  // The model knows only the range of a comment: its mark comes and goes with the end of that.
  if (thing.type === "commentRangeEnd") {
    const isMark = (one: XmlElement) =>
      one.localName === "commentReference" && parseId(one) === thing.id;
    return [...read, ...all.filter(isMark)];
  }
  if (!isOfRuns(thing)) return read;
  return read.flatMap((run) => {
    const content = getChildElements(run).filter(({ localName }) => localName !== "rPr");
    return content.length > 0 ? content : run;
  });
}

/** What stands in the file for each character of a text. */
function charactersAsWritten(part: string, element: XmlElement): string | readonly string[] {
  const content = part.slice(element.contentStart, element.contentEnd);
  if (!/[&\r<]/.test(content)) return content;
  const plain = content.includes("<") ? escapeXml(characterData(element)) : content;
  return [...plain.matchAll(/&#(x?)(\w+);|&\w+;|\r\n|./gs)].flatMap(([written, isHex, code]) => {
    const isPair = code && Number.parseInt(code, isHex ? 16 : 10) > 0xffff;
    return isPair ? [written, ""] : written;
  });
}
