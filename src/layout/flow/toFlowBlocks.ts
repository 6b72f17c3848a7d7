import type { Node } from "prosemirror-model";
import { paragraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { type NumberingMap, numberingMapOf } from "../../model/numberingMap";
import { nodeIndexFromBlockId, topLevelBlockId } from "./blockIds";
import { findDifference } from "./findDifference";
import type { FlowBlock } from "./flowBlock";
import { convertImage } from "./flowImage";
import type { FlowOptions } from "./flowOptions";
import { convertParagraph } from "./flowParagraph";
import { moveBlocks } from "./flowPieces";
import { convertTable } from "./flowTable";
import { createListCounter, holdsListItems, numberLists } from "./listNumbering";

/** The flow blocks of a document, from the node with the index `skipFirstNodes` on. */
export function toFlowBlocks(
  doc: Node,
  options: FlowOptions = {},
  skipFirstNodes = 0,
): FlowBlock[] {
  const blocks = new FlowBlockCache().update(doc, options);
  return blocks.filter((block) => nodeIndexFromBlockId(block.id) >= skipFirstNodes);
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
  /** From this block on, the last update has moved all by the same distance. */
  movedAlikeFrom = 0;
  /** Of the document as it was at the last update. */
  private nodes: readonly Node[] = [];
  private converted: ConvertedNode[] = [];
  private blocks: readonly FlowBlock[] = [];
  private options: FlowOptions = {};
  private numbering: NumberingMap | undefined;

  update(doc: Node, options: FlowOptions): FlowBlock[] {
    const isRenumbered = options.numbering !== this.options.numbering;
    if (isRenumbered) this.numbering = options.numbering && numberingMapOf(options.numbering);
    if (
      options.theme !== this.options.theme ||
      options.styles !== this.options.styles ||
      options.settings !== this.options.settings ||
      options.pageContentHeight !== this.options.pageContentHeight
    ) {
      this.nodes = [];
      this.converted = [];
    }
    this.options = options;

    const { first, end, changed } = this.replaceChangedNodes(doc);
    const areListsNew = isRenumbered || changed.some(({ blocks }) => blocks.some(holdsListItems));
    const firstRenumbered = areListsNew ? this.numberLists() : first;
    const blocks = this.placeNodes(Math.min(first, firstRenumbered));
    this.movedAlikeFrom = this.converted[end]?.blockIndex ?? blocks.length;
    return blocks;
  }

  /** Takes over the nodes of the document. The result is all that went or came, and where. */
  private replaceChangedNodes({ children }: Node): {
    first: number;
    end: number;
    changed: ConvertedNode[];
  } {
    const { start, end, endBefore } = findDifference(children, this.nodes);
    const before = this.converted;
    const removed = before.slice(start, endBefore);
    // A letter typed in a table leaves the other cells as they are.
    const [replaced] = removed.length === 1 && end - start === 1 ? removed : [];
    const movable = new Map(removed.map((converted) => [converted.node, converted]));
    const inserted = children.slice(start, end).map((node) => {
      const moved = movable.get(node);
      movable.delete(node); // a node can stand in the document twice, its blocks cannot
      if (moved) return moved;
      const pos = replaced?.pos ?? 0;
      const blocks = convertNode(node, pos, this.options, replaced);
      return { node, size: node.nodeSize, blocks, index: -1, pos, blockIndex: 0 };
    });
    this.nodes = children;
    this.converted = [...before.slice(0, start), ...inserted, ...before.slice(endBefore)];
    return { first: start, end, changed: [...removed, ...inserted] };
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
    let index = first;
    for (const converted of this.converted.slice(first)) {
      if (converted.index !== index) setIds(converted.blocks, index);
      if (converted.pos !== pos) moveBlocks(converted.blocks, pos - converted.pos);
      converted.index = index++;
      converted.pos = pos;
      converted.blockIndex = blocks.length;
      pos += converted.size;
      for (const block of converted.blocks) blocks.push(block);
    }
    this.blocks = blocks;
    return blocks;
  }
}

/** The blocks of a node that stands at `pos`; a text box gives none. */
function convertNode(
  node: Node,
  pos: number,
  options: FlowOptions,
  replaced?: ConvertedNode,
): FlowBlock[] {
  const end = pos + node.nodeSize;
  const [result] = replaced?.blocks ?? [];
  const before = replaced && result && { node: replaced.node, result };
  switch (node.type.name) {
    case "paragraph": {
      const { sectionBreakType: type, sectionProperties } = paragraphAttrs(node);
      const paragraph = convertParagraph(node, pos, options, before);
      if (!type) return [paragraph];
      // It stands behind the paragraph, and takes no position of its own.
      const place = { id: "", pmStart: end, pmEnd: end };
      const section = sectionProperties ?? undefined;
      return [paragraph, { kind: "sectionBreak", type, ...(section && { section }), ...place }];
    }
    case "table":
      return [convertTable(node, pos, options, before)];
    case "image":
      return [convertImage(node, pos, options.pageContentHeight)];
    case "pageBreak":
    case "horizontalRule":
      return [{ kind: "pageBreak", id: "", pmStart: pos, pmEnd: end }];
    default:
      return [];
  }
}

function setIds([block, sectionBreak]: readonly FlowBlock[], nodeIndex: number): void {
  if (block) block.id = topLevelBlockId(nodeIndex);
  if (sectionBreak) sectionBreak.id = `${topLevelBlockId(nodeIndex)}-section`;
}
