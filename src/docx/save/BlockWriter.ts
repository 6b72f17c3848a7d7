import { definedFields } from "../../model/definedFields";
import type { BlockContent } from "../../model/document";
import { flattenContent, nestContent } from "../../model/inlines";
import type { Paragraph } from "../../model/paragraph";
import { remember } from "../../model/remember";
import {
  type PartSource,
  recordAsRead,
  type SourceHolder,
  type SourceStretch,
  sourceOf,
  sourcesOf,
  withSources,
} from "../../model/source";
import { partsOf, type TablePart } from "../../model/table";
import type { Theme } from "../../model/theme";
import { endOfCell, propertiesOfTable, tableAround } from "../write/serializeTable";
import { findPieces, type LongParagraph, rewritePieces } from "./longParagraph";
import { findInFile, isMarker, type ParagraphInFile } from "./paragraphInFile";
import { tagsAround } from "./partText";
import { type BlockXml, placeBlocks } from "./placeBlocks";
import { rewriteParagraph } from "./rewriteParagraph";
import { SourceTexts } from "./sourceTexts";

// The author saves all that he has written today again and again, and records never change.
const paragraphsInFile = new WeakMap<Paragraph, ParagraphInFile>();
const longParagraphs = new WeakMap<Paragraph, Promise<LongParagraph | null>>();
const writtenTexts = remember((_source: PartSource) => new WeakMap<Paragraph, string>());

/** Writes records back into the text that they were read from. */
export class BlockWriter {
  /** All that is not as it was read, to see what it needs. */
  readonly changedTexts: string[] = [];
  readonly #text: string;
  readonly #source: PartSource;
  readonly #theme: Theme;
  readonly #texts = new SourceTexts();
  /** The places in the file that have got their record. */
  readonly #taken = new Set<SourceStretch>();

  constructor(text: string, source: PartSource, theme: Theme) {
    this.#text = text;
    this.#source = source;
    this.#theme = theme;
  }

  /** To be called before a record is written: a long paragraph would hold the page up. */
  async prepare(record: BlockContent): Promise<void> {
    const known = writtenTexts(this.#source);
    if (record.type !== "paragraph" || known.has(record)) return;
    const before = recordAsRead(record);
    const place = sourceOf(before, this.#source);
    const [source, ...others] = sourcesOf(record);
    if (!place || before === record || source !== before || others.length > 0) return;
    const finding =
      longParagraphs.get(before) ??
      findPieces(before, this.#textAt(place), place.start, this.#theme);
    longParagraphs.set(before, finding);
    const long = await finding;
    const surroundings = { theme: this.#theme, texts: this.#texts };
    if (long) known.set(record, await rewritePieces(record, long, surroundings));
  }

  /** An untouched record is its own text; a changed one keeps all in it that was not changed. */
  write(record: BlockContent | TablePart): readonly BlockXml[] {
    const place = sourceOf(record, this.#source);
    if (place && this.#take(place)) {
      this.#takeAllIn(place);
      return [{ xml: this.#textAt(place), place }];
    }
    const written =
      record.type === "paragraph" ? this.#writeParagraph(record) : [this.#writeTable(record)];
    for (const { xml } of written) this.changedTexts.push(xml);
    return written;
  }

  /** Of several copies of a record the first has its place in the file; the others are new there. */
  #take(place: SourceStretch): boolean {
    const isFree = !this.#taken.has(place);
    this.#taken.add(place);
    return isFree;
  }

  #takeAllIn(place: SourceStretch | SourceHolder) {
    if (!("content" in place)) return;
    for (const inner of place.content) {
      this.#taken.add(inner);
      this.#takeAllIn(inner);
    }
  }

  /** An element with what `write` gave for all that it holds now. */
  fill(element: SourceHolder, blocks: readonly BlockXml[]): string[] {
    const [startTag, endTag] = tagsAround(element, this.#text);
    return [startTag, ...placeBlocks(this.#text, element, blocks), endTag];
  }

  /** Markers from beside the paragraph go when they are no longer in it. */
  #writeParagraph(paragraph: Paragraph): readonly BlockXml[] {
    const place = sourceOf(recordAsRead(paragraph), this.#source);
    if (place && !this.#take(place)) return this.#writeParagraph(copyOf(paragraph));
    const sources = sourcesOf(paragraph);
    const known = writtenTexts(this.#source);
    const xml =
      known.get(paragraph) ??
      rewriteParagraph(paragraph, {
        paragraphs: sources.flatMap((source) => this.#findParagraph(source) ?? []),
        texts: this.#texts,
      });
    known.set(paragraph, xml);
    if (!place) return [{ xml }];
    const present = new Set(paragraph.content);
    const lost = sources
      .flatMap(({ content }) => content)
      .flatMap((item) => (present.has(item) ? [] : (sourceOf(item, this.#source) ?? [])));
    return [{ xml, place }, ...lost.map((marker) => ({ xml: "", place: marker }))].sort(
      (a, b) => a.place.start - b.place.start,
    );
  }

  #findParagraph(record: Paragraph): ParagraphInFile | undefined {
    const place = sourceOf(record, this.#source);
    if (!place) return undefined;
    const paragraph =
      paragraphsInFile.get(record) ??
      findInFile(record, this.#textAt(place), place.start, this.#theme);
    paragraphsInFile.set(record, paragraph);
    return paragraph;
  }

  #writeTable(part: TablePart): BlockXml {
    const before = recordAsRead(part);
    const inFile = sourceOf(before, this.#source);
    const place = inFile && this.#take(inFile) ? inFile : null;
    const old = place ? propertiesOfTable(before) : {};
    const properties = Object.entries(propertiesOfTable(part)).map(([name, present]): BlockXml => {
      const element = place?.content.find(
        (node) => node.type === "other" && node.name.endsWith(name),
      );
      const asWritten = element ? this.#textAt(element) : "";
      const xml = this.#texts.edit(`w:${name}`, asWritten, old[name] ?? "", present);
      return { xml, place: element };
    });
    const content = [
      ...properties,
      ...partsOf(part).flatMap((one) => this.write(one)),
      { xml: endOfCell(part) },
    ];
    if (place) return { xml: this.fill(place, content).join(""), place };
    return { xml: tableAround(part, content.map(({ xml }) => xml).join("")) };
  }

  #textAt({ start, end }: SourceStretch): string {
    return this.#text.slice(start, end);
  }
}

/** A paragraph as a new one, without what must stand only once. */
const copyOf = (paragraph: Paragraph): Paragraph => {
  const inlines = flattenContent(paragraph.content).filter(({ item }) => !isMarker(item));
  const copy = {
    ...paragraph,
    paraId: undefined,
    textId: undefined,
    content: nestContent(inlines),
  };
  return withSources(definedFields(copy), [paragraph]);
};
