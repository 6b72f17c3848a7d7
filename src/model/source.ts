import type { BlockContent, Document, RestOfDocument } from "./document";
import type { Paragraph, ParagraphContent, RunContent } from "./paragraph";
import { pauseIfDue } from "./pauseIfDue";
import { partsOf, type TablePart } from "./table";

/**
 * Ties records of the model to the text they were read from. Saving writes a record that is still
 * the very one that was read as that text, character for character. A changed record is a new object
 * and so has none, but as a copy it carries the one that was read: the writer keeps what stands in the
 * file beyond what the model knows, such as the language of a run.
 */

/** From `start` up to, not including, `end`, counted in UTF-16 units of the part's text. */
export type SourceStretch = Readonly<{ start: number; end: number }>;

/** What a list of blocks, rows or cells looks like in the file, in document order. */
export type SourceNode = SourceParagraph | SourceHolder | SourceOther;

export type SourceParagraph = SourceStretch &
  Readonly<{
    type: "paragraph";
    /** The nodes of markers that stand outside the paragraph and are its first items in the model. */
    markersBefore?: readonly SourceNode[];
    /** The same for its last items. */
    markersAfter?: readonly SourceNode[];
  }>;

export type SourceHolder = SourceStretch &
  Readonly<{
    /**
     * A table, one of its rows or cells; or what the model does not know: a content control or custom XML
     * around others, and the body.
     */
    type: "table" | "wrapper";
    /** `content` lies between these two. Both are `end` where the element has no end tag. */
    contentStart: number;
    contentEnd: number;
    content: readonly SourceNode[];
  }>;

/** Anything else: a marker, the properties of a cell or of the body's last section. */
export type SourceOther = SourceStretch & Readonly<{ type: "other"; name: string }>;

/** Of the main part, a header or a footer. */
export type PartSource = Readonly<{
  /** The path of the part in the package. */
  entry: string;
  /** The element around its blocks. */
  body: SourceHolder;
}>;

/**
 * The name under which a record that was read carries itself. `{ ...record }` takes it along; JSON, loops
 * over the fields and the way out of a worker leave it behind.
 */
const AS_READ = Symbol("as read");
/** The same for the paragraphs of which a paragraph was made. */
const SOURCES = Symbol("sources");
type Origins = { [AS_READ]?: Paragraph; [SOURCES]?: readonly Paragraph[] };

const entries = new WeakMap<object, Readonly<{ source: PartSource; stretch: SourceStretch }>>();
/** By the source of a whole text that of its beginning, to which all of its records are tied. */
const beginnings = new WeakMap<PartSource, PartSource>();
const recordsAsRead = new WeakSet<object>();

/**
 * Ties the records of a document to the text they were read from. Whoever gets a document from the
 * parse worker calls this first: its records are copies, which nothing ties to their source yet.
 */
export function tieToSource({ package: parts, source }: Document) {
  if (source) tieRecords(parts.document.content.values(), source.body.content, source);
  const marginalia = [...(parts.headers?.values() ?? []), ...(parts.footers?.values() ?? [])];
  for (const { content, source: own } of marginalia) {
    if (own) tieRecords(content.values(), own.body.content, own);
  }
  const writtenWhole = [
    ...marginalia,
    parts.footnotes,
    parts.endnotes,
    parts.document.comments,
    parts.document.finalSectionProperties,
    parts.numbering,
    parts.styles,
  ];
  for (const record of writtenWhole) if (record) recordsAsRead.add(record);
}

/**
 * The same for the rest of a text whose beginning is tied already, in steps between which the author can
 * write. It comes back with the source of the whole text; a save that still writes the beginning alone
 * goes by that of the beginning.
 */
export async function tieRestToSource(
  rest: RestOfDocument,
  beginning: Document,
): Promise<RestOfDocument> {
  const { body, source: own } = rest;
  for (const record of [body.comments, body.finalSectionProperties]) {
    if (record) recordsAsRead.add(record);
  }
  if (!own || !beginning.source) return rest;
  const records = body.content.values();
  for (const node of own.body.content) {
    const pause = pauseIfDue();
    if (pause) await pause;
    tieRecords(records, [node], beginning.source);
  }
  const content = [...beginning.source.body.content, ...own.body.content];
  const source = { ...own, body: { ...own.body, content } };
  beginnings.set(source, beginning.source);
  return { ...rest, source };
}

function tieRecords(
  records: Iterator<BlockContent | TablePart, undefined>,
  nodes: readonly SourceNode[],
  source: PartSource,
) {
  for (const node of nodes) {
    if (node.type === "other") continue;
    if (node.type === "wrapper") {
      tieRecords(records, node.content, source);
      continue;
    }
    const record = records.next().value;
    if (!record) return;
    entries.set(record, { source, stretch: node });
    carryAsRead(record);
    if (record.type !== "paragraph" && node.type === "table") {
      tieRecords(partsOf(record).values(), node.content, source);
    } else if (record.type === "paragraph" && node.type === "paragraph") {
      for (const item of record.content) carryAllAsRead(item);
      if (node.markersBefore || node.markersAfter) tieMarkers(record, node, source);
    }
  }
}

function carryAllAsRead(item: ParagraphContent | RunContent) {
  carryAsRead(item);
  // This runs for every item of a book.
  if ("content" in item) for (const inner of item.content) carryAllAsRead(inner);
  else if ("children" in item) for (const inner of item.children) carryAllAsRead(inner);
  else if ("fieldResult" in item) {
    for (const inner of item.fieldCode) carryAllAsRead(inner);
    for (const inner of item.fieldResult) carryAllAsRead(inner);
  }
}

/** At its birth, before anybody else has the record. */
const carryAsRead = (record: object) => Object.assign(record, { [AS_READ]: record });

function tieMarkers(
  { content }: Paragraph,
  { markersBefore = [], markersAfter = [] }: SourceParagraph,
  source: PartSource,
) {
  const firstAfter = content.length - markersAfter.length;
  for (const [index, item] of content.entries()) {
    const stretch = markersBefore[index] ?? markersAfter[index - firstAfter];
    if (stretch) entries.set(item, { source, stretch });
  }
}

/** Where `record` was read from in `source`; null for a new or changed record, or a foreign one. */
export function sourceOf(record: TablePart, source: PartSource): SourceHolder | null;
export function sourceOf(record: object, source: PartSource): SourceStretch | null;
export function sourceOf(record: object, source: PartSource): SourceStretch | null {
  const entry = entries.get(record);
  return entry?.source === (beginnings.get(source) ?? source) ? entry.stretch : null;
}

/** The part that a record was read from; undefined for one that was made here. */
export const partOf = (record: object): PartSource | undefined =>
  entries.get(recordAsRead(record))?.source;

/**
 * Whether an item of a paragraph is a marker that stands outside the paragraph in the file, as a
 * node of its own.
 */
export const isMovedMarker = (item: object) => entries.has(item);

/**
 * Whether a record that is written whole or not at all (a header or footer, the numbering, the
 * lists of notes and comments, the last section's properties) is still the one that was read.
 */
export const isAsRead = (record: object) => recordsAsRead.has(record);

/** The record as read of which `record` is a copy, changed or not; `record` itself when it is new. */
export const recordAsRead = <Record extends object>(record: Record): Record =>
  (record as { [AS_READ]?: Record })[AS_READ] ?? record;

/**
 * `next` with the paragraphs in which its content stood: several where they were joined. One that was divided
 * or copied stands behind each piece.
 */
export function withSources(next: Paragraph, paragraphs: readonly Paragraph[]): Paragraph {
  const sources = { [SOURCES]: paragraphs.flatMap(sourcesOf) };
  const isPlain = sources[SOURCES].every((source) => source === recordAsRead(next));
  return isPlain ? next : { ...next, ...sources };
}

/** The paragraphs, as they were read, in which the content of this one stood. */
export function sourcesOf(paragraph: Paragraph): readonly Paragraph[] {
  const { [SOURCES]: sources, [AS_READ]: own } = paragraph as Origins;
  return sources ?? (own ? [own] : []);
}
