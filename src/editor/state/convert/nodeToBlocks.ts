import type { Node } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import type { BlockContent } from "../../../model/document";
import type { Paragraph } from "../../../model/paragraph";
import type { Table, TableCell, TableRow } from "../../../model/table";
import { updateRecord } from "../../../model/updateRecord";
import { tableAttrs, tableCellAttrs, tableRowAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import {
  type BlockFamily,
  findFamilies,
  findJoined,
  isComplete,
  isParagraphOrigin,
  type ParagraphOrigin,
  type PlacedNode,
} from "./blockFamilies";
import { type BlockOrigin, cellOriginOf, originOf, rowOriginOf } from "./blockOrigins";
import { findRangeEnds, paragraphsIn } from "./commentRanges";
import type { Conversion } from "./conversion";
import { convertOnce, type PlacedBlock } from "./convertOnce";
import { convertEditedParagraph } from "./editedParagraph";
import { addContinuedCells } from "./mergedCells";
import { createTextBoxRun } from "./nodeToDrawing";
import { convertPMParagraph } from "./nodeToParagraph";
import { createPageBreakParagraph } from "./pageBreaks";
import {
  inferTableBorders,
  tableAttrsToFormatting,
  tableCellAttrsToFormatting,
  tableRowAttrsToFormatting,
} from "./tableFormatting";

/**
 * The blocks that the children of a document, table cell or text box stand for. What the author did
 * not touch is the very record that was read; in a copy everything is new.
 */
export function convertBlocks(
  parent: Node,
  conversion: Conversion,
  isCopy = false,
): BlockContent[] {
  const blocks: (BlockContent | undefined)[] = [];
  const edited: PlacedNode[] = [];
  let siblings: readonly BlockOrigin[] = [];
  const walk = {};
  // This runs at every pause in typing: where nothing changed it only looks up the records.
  for (const [index, node] of parent.children.entries()) {
    const origin = originOf(node);
    if (origin) siblings = origin.siblings;
    const isUntouched = origin?.nodes.length === 1 && origin.nodes[0] === node;
    if (isUntouched && !isCopy && origin.givenBackIn !== walk) {
      origin.givenBackIn = walk;
      blocks[index] = origin.block;
    } else edited.push({ node, index });
  }

  const isGivenBack = (origin: BlockOrigin) => isCopy || origin.givenBackIn === walk;
  const { families, newNodes } = findFamilies(edited, siblings, isGivenBack);
  const present = new Set(families.map(({ origin }) => origin));
  const isPresent = (origin: BlockOrigin) => isGivenBack(origin) || present.has(origin);
  const deleted = siblings.filter((origin) => !isPresent(origin)).map(({ block }) => block);
  for (const id of findRangeEnds(deleted)) conversion.cutComments.add(id);
  const converted = [
    ...newNodes.flatMap((placed) =>
      convertOnce([placed], [], conversion, () => convertNewBlock(placed, conversion)),
    ),
    ...families.flatMap((family) => {
      if (family.isCopy) return convertFamily(family, [], conversion);
      const joined = findJoined(family, isPresent);
      return convertOnce(family.nodes, [family.origin, ...joined], conversion, () =>
        convertFamily(family, joined, conversion),
      );
    }),
  ];
  for (const { index, block } of converted) blocks[index] = block;
  return blocks.filter((block) => block !== undefined);
}

function convertFamily(
  family: BlockFamily,
  joined: readonly ParagraphOrigin[],
  conversion: Conversion,
): PlacedBlock[] {
  const { origin, isCopy } = family;
  const [first] = family.nodes;
  if (!isCopy && first && isComplete(family)) return [{ index: first.index, block: origin.block }];
  if (!isParagraphOrigin(origin)) {
    return family.nodes.map(({ node, index }, place) => ({
      index,
      block: convertPMTable(node, conversion, isCopy || place > 0),
    }));
  }
  const boxes = family.nodes.filter(({ node }) => node.type === schema.nodes.textBox);
  const nodes = family.nodes.filter(({ node }) => node.type !== schema.nodes.textBox);
  const paragraphs = convertEditedParagraph(origin, joined, nodes, conversion, isCopy);
  return [
    // A paragraph that held nothing but its text boxes would be one more at every opening.
    ...paragraphs.filter(({ block }) => boxes.length === 0 || block.content.length > 0),
    ...boxes.flatMap((box) => convertNewBlock(box, conversion)),
  ];
}

function convertNewBlock({ node, index }: PlacedNode, conversion: Conversion): PlacedBlock[] {
  switch (node.type) {
    case schema.nodes.paragraph:
      return [{ index, block: convertPMParagraph(node, conversion) }];
    case schema.nodes.table:
      return [{ index, block: convertPMTable(node, conversion) }];
    case schema.nodes.textBox:
      return [{ index, block: convertPMTextBox(node, conversion) }];
    case schema.nodes.pageBreak:
      return [{ index, block: createPageBreakParagraph() }];
    default:
      return [];
  }
}

function convertPMTable(node: Node, conversion: Conversion, isCopy = false): Table {
  const origin = originOf(node);
  const old = origin?.block.type === "table" ? origin.block : undefined;
  const loaded = old && origin?.nodes[0];
  const attrs = tableAttrs(node);
  const isRestyled = attrs.styleId !== (loaded ? tableAttrs(loaded).styleId : null);
  const oldRows = node.children.map((row) => (isCopy ? undefined : rowOriginOf(row)?.part));
  const cells = addContinuedCells(
    node.children.map((row) =>
      row.children.map((cell) => ({
        node: cell,
        cell: convertPMTableCell(cell, conversion, isCopy, isRestyled),
      })),
    ),
    oldRows,
  );
  const rows = node.children.map((row, index) =>
    convertPMTableRow(row, cells[index] ?? [], isCopy),
  );

  const formatting = tableAttrsToFormatting(attrs, loaded && tableAttrs(loaded));
  const borders = attrs._originalFormatting || attrs.styleId ? undefined : inferTableBorders(rows);
  const table: Table = {
    type: "table",
    rows,
    formatting: borders && !formatting?.borders ? { ...formatting, borders } : formatting,
    columnWidths: attrs.columnWidths ?? undefined,
  };
  return old && !isCopy ? updateRecord(old, table) : definedFields(table);
}

/** `cells` are those of the whole row in the file. */
function convertPMTableRow(node: Node, cells: readonly TableCell[], isCopy: boolean): TableRow {
  const origin = rowOriginOf(node);
  const formatting = tableRowAttrsToFormatting(
    tableRowAttrs(node),
    origin && tableRowAttrs(origin.node),
  );
  const row: TableRow = { type: "tableRow", cells, formatting };
  return origin && !isCopy ? updateRecord(origin.part, row) : definedFields(row);
}

function convertPMTableCell(
  node: Node,
  conversion: Conversion,
  isCopy: boolean,
  isRestyled: boolean,
): TableCell {
  const origin = cellOriginOf(node);
  if (origin?.node === node && !isCopy) return origin.part;
  const cell: TableCell = {
    type: "tableCell",
    content: convertBlocks(node, conversion, isCopy),
    formatting: tableCellAttrsToFormatting(
      tableCellAttrs(node),
      origin && tableCellAttrs(origin.node),
      isRestyled,
    ),
  };
  return origin && !isCopy ? updateRecord(origin.part, cell) : definedFields(cell);
}

/** A text box is a paragraph that holds nothing else. */
function convertPMTextBox(node: Node, conversion: Conversion): Paragraph {
  // A move between two of its paragraphs is written as a deletion and an insertion.
  const inside = { ...conversion, isMove: () => false };
  // The model has no tables in text boxes, but their text stays.
  const content = paragraphsIn(convertBlocks(node, inside));
  return { type: "paragraph", content: [createTextBoxRun(node, content)] };
}
