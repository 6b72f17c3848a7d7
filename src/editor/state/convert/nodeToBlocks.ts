import type { Node } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import type { BlockContent } from "../../../model/document";
import type { Paragraph } from "../../../model/paragraph";
import type { Table, TableCell, TableRow } from "../../../model/table";
import { updateRecord } from "../../../model/updateRecord";
import {
  type TableCellAttrs,
  type TableRowAttrs,
  tableAttrs,
  tableCellAttrs,
  tableRowAttrs,
} from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { type BlockEdit, findEdits, type PlacedNode } from "./blockEdits";
import {
  type BlockOrigin,
  cellOriginOf,
  FoundBlocks,
  isParagraphOrigin,
  originOf,
  originsOf,
  rowOriginOf,
} from "./blockOrigins";
import { paragraphsIn } from "./commentRanges";
import type { Conversion } from "./conversion";
import { canBeKept, convertOnce, type PlacedBlock } from "./convertOnce";
import { addContinuedCells } from "./mergedCells";
import { convertParagraphs } from "./nodesToParagraphs";
import { createTextBoxRun } from "./nodeToDrawing";
import { once } from "./once";
import { shownByEnd } from "./openChanges";
import { keepOpenParts } from "./openParts";
import {
  inferTableBorders,
  tableAttrsToFormatting,
  tableCellAttrsToFormatting,
  tableRowAttrsToFormatting,
} from "./tableFormatting";
import { textFormatsOf } from "./tableToNode";

/**
 * The blocks that the children of a document, table cell or text box stand for. What the author did
 * not touch is the very record that was read.
 */
export function convertBlocks(parent: Node, conversion: Conversion): BlockContent[] {
  const { children } = parent;
  const { blocks, edits, siblings, missing } = findBlocks(parent, conversion);
  for (const edit of edits) {
    const converted = convertOnce(edit, conversion, () => convertEdit(edit, conversion));
    for (const { index, block } of converted) blocks[index] = block;
  }
  const joined = new Set(edits.flatMap(({ origins }) => origins));
  const gone = conversion.isCopy ? [] : missing.filter((origin) => !joined.has(origin));
  keepOpenParts(blocks, gone, { ...conversion, children, siblings });
  return blocks.filter((block) => block !== undefined);
}

/** Converts one edit after the other, so that `convertBlocks` finds them done. */
export function* convertEdits(parent: Node, conversion: Conversion): Generator<void> {
  for (const edit of findBlocks(parent, conversion).edits) {
    if (!canBeKept(edit)) continue;
    convertOnce(edit, conversion, () => convertEdit(edit, conversion));
    yield;
  }
}

/** The records of what the author did not touch, each at the place of its first node, and what he edited. */
function findBlocks({ children }: Node, conversion: Conversion) {
  const blocks: (BlockContent | undefined)[] = [];
  const edited: PlacedNode[] = [];
  const present = new FoundBlocks();
  if (conversion.isCopy) for (const origin of children.flatMap(originsOf)) present.add(origin);
  let siblings: readonly BlockOrigin[] = [];
  // This runs at every pause in typing: where nothing changed it only looks up the records.
  for (let index = 0; index < children.length; ) {
    const node = children[index]!;
    const origin = originOf(node);
    if (origin) siblings = origin.siblings;
    const isWhole = origin?.nodes.every((one, offset) => one === children[index + offset]);
    if (origin && isWhole && !present.has(origin)) {
      present.add(origin);
      blocks[index] = origin.block;
      index += origin.nodes.length;
    } else edited.push({ node, index: index++ });
  }

  const edits = findEdits(edited, siblings, present);
  const missing = siblings.filter((origin) => !present.has(origin));
  return { blocks, edits, siblings, missing };
}

function convertEdit({ origins, isCopy, nodes }: BlockEdit, conversion: Conversion): PlacedBlock[] {
  const isText = ({ node }: PlacedNode) =>
    node.type === schema.nodes.paragraph || node.type === schema.nodes.pageBreak;
  const texts = nodes.filter(isText);
  const others = nodes.filter((one) => !isText(one));
  const edit = { origins: origins.filter(isParagraphOrigin), isCopy, nodes: texts };
  return [
    ...convertParagraphs(edit, conversion).filter(
      // One that held nothing but its text boxes would be one more at every opening.
      ({ block }) => others.length === 0 || block.content.length > 0,
    ),
    ...others.flatMap(({ node, index }, place): PlacedBlock | [] => {
      const ofPart = { ...conversion, isCopy: conversion.isCopy || isCopy || place > 0 };
      switch (node.type) {
        case schema.nodes.table:
          return { index, block: convertPMTable(node, ofPart) };
        case schema.nodes.textBox:
          return { index, block: convertPMTextBox(node, conversion) };
        default:
          return [];
      }
    }),
  ];
}

/** A record in the place of the one that it was made of; a new one takes nobody's place. */
const replace = <Part extends object>(old: Part | undefined | false, part: Part): Part =>
  old ? updateRecord(old, part) : definedFields(part);

function convertPMTable(node: Node, conversion: Conversion): Table {
  const origin = originOf(node);
  const old = origin?.block.type === "table" ? origin.block : undefined;
  const loaded = old && origin?.nodes[0];
  const attrs = tableAttrs(node);
  const isRestyled = attrs.styleId !== (loaded ? tableAttrs(loaded).styleId : null);
  const oldRows = node.children.map((row) =>
    conversion.isCopy ? undefined : rowOriginOf(row)?.part,
  );
  const formatting = tableAttrsToFormatting(attrs, loaded && tableAttrs(loaded));
  const columnWidths = attrs.columnWidths ?? undefined;
  const openChanges = node.children.map((row, index) =>
    changesOfRow(tableRowAttrs(row), oldRows[index]),
  );
  const rowFormats = node.children.map((row) => {
    const loadedRow = rowOriginOf(row)?.node;
    return tableRowAttrsToFormatting(tableRowAttrs(row), loadedRow && tableRowAttrs(loadedRow));
  });
  const convertRows = (convert: (cell: Node, row: number, index: number) => TableCell) =>
    addContinuedCells(
      node.children.map(({ children }, row) =>
        children.map((cell, index) => ({ node: cell, cell: convert(cell, row, index) })),
      ),
      oldRows,
    ).map(
      (cells, row): TableRow => ({
        type: "tableRow",
        cells,
        formatting: rowFormats[row],
        ...openChanges[row],
      }),
    );
  const textFormats = once(() => {
    const rows = convertRows((cell) => ({
      type: "tableCell",
      formatting: tableCellAttrsToFormatting(tableCellAttrs(cell)),
      content: [],
    }));
    return textFormatsOf({ type: "table", rows, formatting, columnWidths }, conversion.resolver);
  });
  const rows = convertRows((cell, row, index) => {
    const textFormatOfCell = () => textFormats()[row]?.[index];
    return convertPMTableCell(cell, { ...conversion, textFormatOfCell }, isRestyled);
  }).map((row, index) => replace(oldRows[index], row));

  const borders = attrs._originalFormatting || attrs.styleId ? undefined : inferTableBorders(rows);
  return replace<Table>(!conversion.isCopy && old, {
    type: "table",
    rows,
    formatting: borders && !formatting?.borders ? { ...formatting, borders } : formatting,
    columnWidths,
  });
}

/** Of a row that came or went while changes were tracked, or is still open in the file. */
function changesOfRow(
  { markChange }: TableRowAttrs,
  old: TableRow | undefined,
): Pick<TableRow, "laterDeletion" | "structuralChange"> {
  const { insertion, deletion } = shownByEnd(markChange);
  const [type, info] = insertion
    ? (["tableRowInsertion", insertion] as const)
    : (["tableRowDeletion", deletion] as const);
  const before = old?.structuralChange;
  return {
    structuralChange: before?.info === info ? before : info && { type, info },
    laterDeletion: insertion && deletion,
  };
}

/** The format has room for one change of a cell: that it went counts more than that it came. */
function cellChangeOf(
  { markChange }: TableCellAttrs,
  old: TableCell | undefined,
): TableCell["structuralChange"] {
  const before = old?.structuralChange;
  if (!markChange) return before?.type === "tableCellMerge" ? before : undefined;
  const { type, info } = markChange;
  return before?.info === info
    ? before
    : { type: type === "insertion" ? "tableCellInsertion" : "tableCellDeletion", info };
}

function convertPMTableCell(node: Node, conversion: Conversion, isRestyled: boolean): TableCell {
  const origin = cellOriginOf(node);
  const old = !conversion.isCopy && origin?.part;
  if (old && origin?.node === node) return old;
  return replace<TableCell>(old, {
    type: "tableCell",
    content: convertBlocks(node, conversion),
    formatting: tableCellAttrsToFormatting(
      tableCellAttrs(node),
      origin && tableCellAttrs(origin.node),
      isRestyled,
    ),
    structuralChange: cellChangeOf(tableCellAttrs(node), origin?.part),
  });
}

/** A text box is a paragraph that holds nothing else. */
function convertPMTextBox(node: Node, conversion: Conversion): Paragraph {
  // A move between two of its paragraphs is written as a deletion and an insertion.
  const inside = { ...conversion, isMove: () => false };
  // The model has no tables in text boxes, but their text stays.
  const content = paragraphsIn(convertBlocks(node, inside));
  return { type: "paragraph", content: [createTextBoxRun(node, content)] };
}
