import type { Node } from "prosemirror-model";
import { paragraphAttrs } from "../editor/schema/nodeAttrs";
import { createNumberingMap, type NumberingMap } from "../model/numberingMap";
import { nodeIndexOfBlock, topLevelBlockId } from "./blockIds";
import type { FlowBlock, SectionBreakBlock } from "./flowBlock";
import { convertImage } from "./flowImage";
import type { FlowOptions } from "./flowOptions";
import { convertParagraph } from "./flowParagraph";
import { forEachPiece } from "./flowPieces";
import { convertTable } from "./flowTable";
import { createListCounter, holdsListItems, numberLists } from "./listNumbering";

/** The flow blocks of a document, from the node with the index `skipFirstNodes` on. */
export function toFlowBlocks(
  doc: Node,
  options: FlowOptions = {},
  skipFirstNodes = 0,
): FlowBlock[] {
  const blocks = new FlowBlockCache().update(doc, options);
  return blocks.filter((block) => nodeIndexOfBlock(block.id) >= skipFirstNodes);
}

/** What a top-level node has become, and where it stands. */
interface ConvertedNode {
  readonly node: Node;
  readonly size: number;
  blocks: FlowBlock[];
  index: number;
  pos: number;
  /** Of its first block. */
  blockIndex: number;
}

/**
 * Keeps the flow blocks of a document while it is being written. The result is that of
 * `toFlowBlocks`, but only new nodes are converted: a node that was there before keeps its blocks,
 * the very same records, unless one of its list markers changes. The ids and positions in them
 * follow the document in place, so that they are right for everybody who holds them.
 */
export class FlowBlockCache {
  /** How many blocks from the start the last update has left alone. */
  unmovedCount = 0;
  private converted: ConvertedNode[] = [];
  private blocks: readonly FlowBlock[] = [];
  private options: FlowOptions = {};
  private numbering: NumberingMap | undefined;

  update(doc: Node, options: FlowOptions): FlowBlock[] {
    const isRenumbered = options.numbering !== this.options.numbering;
    if (isRenumbered) this.numbering = options.numbering && createNumberingMap(options.numbering);
    if (
      options.theme !== this.options.theme ||
      options.styles !== this.options.styles ||
      options.pageContentHeight !== this.options.pageContentHeight
    ) {
      this.converted = [];
    }
    this.options = options;

    const { first, changed } = this.replaceChangedNodes(doc);
    const holdsLists = changed.some(({ blocks }) => blocks.some(holdsListItems));
    return this.placeNodes(
      isRenumbered || holdsLists ? Math.min(first, this.numberLists()) : first,
    );
  }

  /** Takes over the nodes of the document. The result is all that went or came, and from where on. */
  private replaceChangedNodes({ children }: Node): { first: number; changed: ConvertedNode[] } {
    const before = this.converted;
    const shorter = Math.min(before.length, children.length);
    let head = 0;
    while (head < shorter && before[head]?.node === children[head]) head++;
    let tail = 0;
    while (tail < shorter - head && before.at(-1 - tail)?.node === children.at(-1 - tail)) tail++;

    const removed = before.slice(head, before.length - tail);
    const movable = new Map(removed.map((converted) => [converted.node, converted]));
    const inserted = children.slice(head, children.length - tail).map((node) => {
      const moved = movable.get(node);
      movable.delete(node); // a node can stand in the document twice, its blocks cannot
      if (moved) return moved;
      const blocks = convertNode(node, this.options);
      return { node, size: node.nodeSize, blocks, index: -1, pos: 0, blockIndex: 0 };
    });
    this.converted = [...before.slice(0, head), ...inserted, ...before.slice(before.length - tail)];
    return { first: head, changed: [...removed, ...inserted] };
  }

  /** The result is the index of the first node whose markers are not as they were. */
  private numberLists(): number {
    const nextMarker = createListCounter(this.numbering);
    let first = this.converted.length;
    for (const [index, converted] of this.converted.entries()) {
      if (!converted.blocks.some(holdsListItems)) continue;
      const blocks = converted.blocks.map((block) =>
        block.kind === "table" && !this.numbering ? block : numberLists(block, nextMarker),
      );
      if (blocks.every((block, place) => block === converted.blocks[place])) continue;
      converted.blocks = blocks;
      first = Math.min(first, index);
    }
    return first;
  }

  /** Runs on every key press for all nodes behind the first changed one, and does little but add. */
  private placeNodes(first: number): FlowBlock[] {
    const before = this.converted[first - 1];
    let pos = before ? before.pos + before.size : 0;
    this.unmovedCount = before ? before.blockIndex + before.blocks.length : 0;
    const blocks = this.blocks.slice(0, this.unmovedCount);
    for (let index = first; index < this.converted.length; index++) {
      const converted = this.converted[index];
      if (!converted) break;
      if (converted.index !== index) setIds(converted.blocks, index);
      if (converted.pos !== pos) {
        const distance = pos - converted.pos;
        for (const block of converted.blocks) {
          forEachPiece(block, (piece) => {
            piece.pmStart = (piece.pmStart ?? 0) + distance;
            piece.pmEnd = (piece.pmEnd ?? 0) + distance;
          });
        }
      }
      converted.index = index;
      converted.pos = pos;
      converted.blockIndex = blocks.length;
      pos += converted.size;
      for (const block of converted.blocks) blocks.push(block);
    }
    this.blocks = blocks;
    return blocks;
  }
}

/** The blocks that a node would give at the start of a document; a text box gives none. */
function convertNode(node: Node, options: FlowOptions): FlowBlock[] {
  switch (node.type.name) {
    case "paragraph": {
      const { sectionBreakType } = paragraphAttrs(node);
      const paragraph = convertParagraph(node, 0, options);
      return sectionBreakType
        ? [paragraph, createSectionBreak(sectionBreakType, node.nodeSize)]
        : [paragraph];
    }
    case "table":
      return [convertTable(node, 0, options)];
    case "image":
      return [convertImage(node, 0, options.pageContentHeight)];
    case "pageBreak":
    case "horizontalRule":
      return [{ kind: "pageBreak", id: "", pmStart: 0, pmEnd: node.nodeSize }];
    default:
      return [];
  }
}

/** Stands behind the paragraph with which the section ends, and takes no position of its own. */
const createSectionBreak = (type: SectionBreakBlock["type"], pos: number): SectionBreakBlock => ({
  kind: "sectionBreak",
  id: "",
  type,
  pmStart: pos,
  pmEnd: pos,
});

function setIds([block, sectionBreak]: readonly FlowBlock[], nodeIndex: number): void {
  if (block) block.id = topLevelBlockId(nodeIndex);
  if (sectionBreak) sectionBreak.id = `${topLevelBlockId(nodeIndex)}-section`;
}
