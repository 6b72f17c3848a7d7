import type { Text } from "../../model/keptText";
import type { Paragraph, Run } from "../../model/paragraph";
import { readParagraphSource } from "../../model/read/paragraphSource";
import { characterData } from "../../model/read/parseRun";
import { parseId } from "../../model/read/rangeMarkers";
import { findChild, getChildElements, type XmlElement } from "../../model/read/xml";
import type { SourceStretch } from "../../model/source";
import { type Strand, type Thing, takeApart } from "../../model/strands";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import { escapeXml } from "../write/xmlText";
import type { Frame } from "./joinFramed";

/** The characters of a text element, any other element that holds none, or what stands between two. */
export type Leaf = SourceStretch &
  Readonly<{
    paragraph: FileParagraph;
    index: number;
    element: XmlElement | undefined;
    /** The elements that it stands in, the outermost first. */
    around: readonly XmlElement[];
  }>;

/** The start or end of a range. */
export const isMarker = ({ type }: Thing) => /(Start|End)$/.test(type);

/** A paragraph as it stands in the file: a row of leaves, and the strands that were read from them. */
export class FileParagraph {
  readonly root: XmlElement;
  readonly leaves: readonly Leaf[];
  /** Those from which something was read. */
  readonly known: ReadonlySet<Leaf>;
  /** The elements that hold more of that than markers. */
  readonly filled: ReadonlySet<object>;
  readonly #leavesOf = new Map<object, readonly Leaf[]>();
  readonly #strands = new Map<Thing, Strand>();
  readonly #inside = new Map<
    XmlElement,
    Readonly<{ content: readonly XmlElement[]; properties: XmlElement | undefined }>
  >();

  constructor(
    readonly record: Paragraph,
    readonly text: string,
    theme: Theme,
  ) {
    this.root = readElement(text);
    this.leaves = this.#findLeaves();
    // Things are read from leaves, and from the runs around these.
    const byStart = new Map<number, Leaf[]>();
    const add = (element: XmlElement | undefined, leaf: Leaf) => {
      const leaves = element && byStart.get(element.start);
      if (leaves) leaves.push(leaf);
      else if (element) byStart.set(element.start, [leaf]);
    };
    for (const leaf of this.leaves) {
      if (!leaf.element || markedComment(leaf) !== undefined) continue;
      add(leaf.element, leaf);
      add(leaf.around.find(isRunElement), leaf);
    }
    for (const [read, starts] of readParagraphSource(record, this.root, theme)) {
      this.#leavesOf.set(
        read,
        starts.flatMap((start) => byStart.get(start) ?? []),
      );
    }
    for (const strand of takeApart(record.content, {}, () => true)) {
      const { thing } = strand;
      const results = thing.type === "complexField" ? takeApart(thing.fieldResult) : [];
      for (const one of [strand, ...results]) this.#strands.set(one.thing, one);
    }
    const things = [...this.#strands.keys()];
    this.known = new Set(things.flatMap((thing) => this.leavesOf(thing)));
    this.filled = new Set(
      things
        .filter((thing) => !isMarker(thing))
        .flatMap((thing) => this.leavesOf(thing))
        .flatMap(({ around }) => around),
    );
  }

  /** Whether a record was read from here. */
  knows(record: object): boolean {
    return this.#leavesOf.has(record);
  }

  /** The strand that a thing was when it was read. */
  strandOf(thing: Thing): Strand | undefined {
    return this.#strands.get(thing);
  }

  /** None for a thing that an element around it says, such as the end of a simple field. */
  leavesOf(thing: Thing): readonly Leaf[] {
    const leaves = this.#leavesOf.get(thing) ?? [];
    // Markers inside a field are strands of their own.
    if (thing.type === "complexField") return leaves.filter(isInRun);
    // The model knows only the range of a comment: its mark comes and goes with the end of that.
    if (thing.type !== "commentRangeEnd") return leaves;
    return [...leaves, ...this.leaves.filter((leaf) => markedComment(leaf) === thing.id)];
  }

  textOf({ start, end }: SourceStretch): string {
    return this.text.slice(start, end);
  }

  /** The characters of a text from `from` up to, not including, `to`, as they are written. */
  cut(text: Text, from: number, to: number): Readonly<{ leaf: Leaf; written: string }>[] {
    let start = 0;
    return this.leavesOf(text).flatMap((leaf) => {
      const characters = charactersAsWritten(this.textOf(leaf), leaf.element);
      const cut = characters.slice(Math.max(from - start, 0), Math.max(to - start, 0));
      start += characters.length;
      if (cut.length === 0) return [];
      return { leaf, written: typeof cut === "string" ? cut : cut.join("") };
    });
  }

  /** The element of a run, or of its first part where the file has cut it. */
  elementOf(run: Run): XmlElement | undefined {
    const [leaf] = this.#leavesOf.get(run) ?? [];
    return (
      leaf && [leaf.element, ...leaf.around].find((element) => element && isRunElement(element))
    );
  }

  /** An element as it stands here, but for what an edit made of its properties. */
  frameOf(element: XmlElement, edited?: string): Frame {
    const { start, contentStart, contentEnd, end } = element;
    const textAt = (from: number, to: number) => this.text.slice(from, to);
    const tag = textAt(start, contentStart).replace(/\s*\/>$/, ">");
    const close = (from: number) => textAt(from, end) || `</${element.name}>`;
    if (isTextElement(element)) {
      const characters = textAt(contentStart, contentEnd);
      return { open: tag, close: close(contentEnd), owner: element, characters };
    }
    const properties = this.propertiesOf(element) ?? { start: contentStart, end: contentStart };
    const { content = [] } = this.#inside.get(element) ?? {};
    const open = [
      tag,
      textAt(contentStart, properties.start),
      edited ?? this.textOf(properties),
      textAt(properties.end, content[0]?.start ?? contentEnd),
    ].join("");
    return { open, close: close(content.at(-1)?.end ?? contentEnd), owner: element };
  }

  propertiesOf(element: XmlElement): XmlElement | undefined {
    return this.#inside.get(element)?.properties;
  }

  #findLeaves(): Leaf[] {
    const leaves: Leaf[] = [];
    const visit = (parent: XmlElement, around: readonly XmlElement[]) => {
      const add = (start: number, end: number, element?: XmlElement) =>
        leaves.push({ paragraph: this, index: leaves.length, start, end, element, around });
      if (isTextElement(parent) && parent.contentStart < parent.contentEnd) {
        add(parent.contentStart, parent.contentEnd, parent);
        return;
      }
      let at: number | undefined;
      // What it holds besides its own properties.
      const content = getChildElements(parent).filter(({ localName }) => !localName.endsWith("Pr"));
      const properties = findChild(parent, `${parent.localName}Pr`);
      this.#inside.set(parent, { content, properties });
      for (const child of content) {
        if (at !== undefined && at < child.start) add(at, child.start);
        at = child.end;
        const count = leaves.length;
        if (HOLDERS.has(child.localName)) visit(child, [...around, child]);
        if (leaves.length === count) add(child.start, child.end, child);
      }
    };
    visit(this.root, []);
    return leaves;
  }
}

const HOLDERS = new Set(
  `r t delText hyperlink fldSimple sdt sdtContent ins del moveFrom moveTo smartTag customXml dir
    bdo`.split(/\s+/),
);

const isTextElement = ({ localName }: XmlElement) => localName === "t" || localName === "delText";
const isRunElement = ({ localName }: XmlElement) => localName === "r";
const isInRun = ({ element, around }: Leaf) =>
  [element, ...around].some((one) => one && isRunElement(one));

/** The id of the comment whose mark the leaf is. */
const markedComment = ({ element }: Leaf) =>
  element?.localName === "commentReference" ? parseId(element) : undefined;

/** What stands in the file for each character of a text. */
function charactersAsWritten(
  content: string,
  element: XmlElement | undefined,
): string | readonly string[] {
  if (!/[&\r<]/.test(content)) return content;
  const plain = element && content.includes("<") ? escapeXml(characterData(element)) : content;
  return [...plain.matchAll(/&#(x?)(\w+);|&\w+;|\r\n|./gs)].flatMap(([written, isHex, code]) => {
    const isPair = code && Number.parseInt(code, isHex ? 16 : 10) > 0xffff;
    return isPair ? [written, ""] : written;
  });
}
