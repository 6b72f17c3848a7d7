import type { BlockContent } from "../document";
import type { Mutable } from "../formatting";
import { computeListMarker, createListCounters, type ListCounters } from "../listMarkers";
import type { Paragraph, ParagraphContent } from "../paragraph";
import type { SourceHolder, SourceNode, SourceParagraph, SourceStretch } from "../source";
import { parseParagraph } from "./parseParagraph";
import { contentOfWrapper, parseTable } from "./parseTable";
import { isRangeStart, parseRangeMarker } from "./rangeMarkers";
import type { ReadingContext } from "./readingContext";
import { getChildElements, type XmlElement } from "./xml";

/** The paragraphs and tables inside an element, in document order, and what they look like there. */
export function parseBlockContent(container: XmlElement, context: ReadingContext) {
  const reader = new BlockReader(context);
  for (const element of getChildElements(container)) reader.read(element);
  return reader.end();
}

/** A list of blocks and what it looks like in the file. */
type BlockList = Readonly<{
  blocks: BlockContent[];
  nodes: SourceNode[];
  counters: ListCounters;
}>;

type Marker = Readonly<{ item: ParagraphContent; node: SourceNode }>;

/**
 * Reads a list of blocks from the elements that it is given one by one, with all that lies inside
 * them. Markers between blocks, for which the model has no place, go into the paragraph beside them:
 * one that begins a range to the start of the next, one that ends it to the end of the previous.
 */
export class BlockReader {
  readonly #context: ReadingContext;
  readonly #list: BlockList = { blocks: [], nodes: [], counters: createListCounters() };
  #waiting: Marker[] = [];
  #last: { paragraph: Mutable<Paragraph>; node: Mutable<SourceParagraph> } | null = null;

  constructor(context: ReadingContext) {
    this.#context = context;
  }

  read(element: XmlElement) {
    this.#readInto(this.#list, element);
  }

  /** What has been read. Only when the next paragraph begins will none of it change any more. */
  get soFar(): Readonly<Pick<BlockList, "blocks" | "nodes">> {
    return this.#list;
  }

  end(): Pick<BlockList, "blocks" | "nodes"> {
    for (const marker of this.#waiting) this.#appendToLast(marker);
    return this.#list;
  }

  #readInto(list: BlockList, element: XmlElement) {
    const content = contentOfWrapper(element);
    if (element.localName === "p") this.#readParagraph(list, element);
    else if (element.localName === "tbl") this.#readTable(list, element);
    else if (content === element) this.#readWrapped(list, element, element);
    // A content control counts its list items for itself.
    else if (content)
      this.#readWrapped({ ...list, counters: createListCounters() }, element, content);
    else this.#readOther(list, element);
  }

  #readParagraph({ blocks, nodes, counters }: BlockList, element: XmlElement) {
    const paragraph: Mutable<Paragraph> = computeListMarker(
      parseParagraph(element, this.#context),
      this.#context.numbering,
      counters,
    );
    const node: Mutable<SourceParagraph> = { type: "paragraph", ...stretchOf(element) };
    if (this.#waiting.length > 0) {
      paragraph.content = [...this.#waiting.map(({ item }) => item), ...paragraph.content];
      node.markersBefore = this.#waiting.map((marker) => marker.node);
      this.#waiting = [];
    }
    this.#last = { paragraph, node };
    blocks.push(paragraph);
    nodes.push(node);
  }

  #readTable({ blocks, nodes, counters }: BlockList, element: XmlElement) {
    const cells = new Map<XmlElement, readonly SourceNode[]>();
    const table = parseTable(element, (cell) => {
      const list: BlockList = { blocks: [], nodes: [], counters };
      this.#readChildren(list, cell);
      cells.set(cell, list.nodes);
      return list.blocks;
    });
    blocks.push(table);
    nodes.push(holderOf("table", nodesInTable(element, "tr", cells), element));
  }

  #readWrapped({ blocks, nodes, counters }: BlockList, wrapper: XmlElement, container: XmlElement) {
    const content: SourceNode[] = [];
    this.#readChildren({ blocks, nodes: content, counters }, container);
    nodes.push(holderOf("wrapper", content, wrapper, container));
  }

  #readChildren(list: BlockList, container: XmlElement) {
    for (const element of getChildElements(container)) this.#readInto(list, element);
  }

  #readOther({ nodes }: BlockList, element: XmlElement) {
    const node = otherNode(element);
    nodes.push(node);
    const item = parseRangeMarker(element);
    if (!item) return;
    if (isRangeStart(item) || !this.#last) this.#waiting.push({ item, node });
    else this.#appendToLast({ item, node });
  }

  #appendToLast(marker: Marker) {
    if (!this.#last) return;
    const { paragraph, node } = this.#last;
    paragraph.content = [...paragraph.content, marker.item];
    node.markersAfter = [...(node.markersAfter ?? []), marker.node];
  }
}

/** The rows of a table or the cells of a row, and what else stands there. */
const nodesInTable = (
  parent: XmlElement,
  part: "tr" | "tc",
  cells: ReadonlyMap<XmlElement, readonly SourceNode[]>,
): SourceNode[] =>
  getChildElements(parent).map((element) => {
    const wrapped = contentOfWrapper(element);
    if (wrapped) return holderOf("wrapper", nodesInTable(wrapped, part, cells), element, wrapped);
    if (element.localName !== part) return otherNode(element);
    return holderOf("table", cells.get(element) ?? nodesInTable(element, "tc", cells), element);
  });

/** `container`, which holds the content directly, is the element itself or stands in it. */
export const holderOf = (
  type: SourceHolder["type"],
  content: readonly SourceNode[],
  element: XmlElement,
  { contentStart, contentEnd }: XmlElement = element,
): SourceHolder => ({ type, ...stretchOf(element), contentStart, contentEnd, content });

const otherNode = (element: XmlElement): SourceNode => ({
  type: "other",
  name: element.name,
  ...stretchOf(element),
});

const stretchOf = ({ start, end }: XmlElement): SourceStretch => ({ start, end });
