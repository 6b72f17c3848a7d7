/*
 * Converts a table node of the editor into a table block measured in pixels, going from table to
 * rows, cells and their blocks, and back to `convertTable` for a nested table. The earlier
 * conversion can be passed along on the same path. Cells and blocks whose node is still the same
 * object are then taken from it and moved to their new positions in place, so the earlier result
 * must not be relied on for its old positions afterwards.
 */
import type { Node } from "prosemirror-model";
import {
  type SideMargins,
  type TableAttrs,
  tableAttrs,
  tableCellAttrs,
  tableRowAttrs,
} from "../../editor/schema/base/nodeAttrs";
import type { FloatingTableProperties } from "../../model/table";
import { twipsToPixels } from "../../model/units";
import { nextBlockId } from "./blockIds";
import { type Converted, convertChildren } from "./convertChildren";
import { isPlacedImageRun } from "./floatingZones";
import type {
  FloatingTablePosition,
  FlowBlock,
  FlowTableCell,
  FlowTableRow,
  ParagraphBlock,
  TableBlock,
} from "./flowBlock";
import { extractCellBorders } from "./flowBorders";
import type { FlowOptions } from "./flowOptions";
import { convertParagraph } from "./flowParagraph";
import { moveBlocks } from "./flowPieces";

/** Pixels, for the sides on which a cell has no margin of its own. */
export const DEFAULT_CELL_PADDING_X = 7;
/**
 * Pixels too, for the top and bottom.
 */
export const DEFAULT_CELL_PADDING_Y = 0;

/** Cells that were there `before` go over into the table, as do the blocks of a changed cell. */
export function convertTable(
  node: Node,
  startPos: number,
  options: FlowOptions,
  before?: Converted<FlowBlock>,
): TableBlock {
  const attrs = tableAttrs(node);
  const { styleId } = attrs;
  // The table style goes into the conversion of the cells through `tableStyleId`. Under another
  // style the earlier cells would keep the old style's formatting though their nodes are the same,
  // so no rows are handed down then.
  const isSameStyle = before?.node.attrs.styleId === styleId;
  const tableBefore = isSameStyle && before?.result.kind === "table" ? before.result : undefined;
  const rowsBefore = { node: before?.node, results: tableBefore?.rows };
  // A nested table gets options that hold the outer table's style. Writing `undefined` over it
  // keeps that style out of a nested table that has none.
  const cellOptions = { ...options, tableStyleId: styleId ?? undefined };
  const rows = convertChildren(node, startPos, rowsBefore, (row, pos, rowBefore) =>
    convertTableRow(row, pos, cellOptions, rowBefore),
  );
  const pmEnd = startPos + node.nodeSize;
  // The id is new even when all cells are reused; only a nested table that `convertCellBlock`
  // returns whole keeps its id.
  const block: TableBlock = { kind: "table", id: nextBlockId(), rows, pmStart: startPos, pmEnd };

  // The stored grid is in twips, but the cells of `rows` are already in pixels, so only the grid
  // is converted.
  const columnWidths = attrs.columnWidths?.map(twipsToPixels) ?? widthsOfFirstRow(rows);
  if (columnWidths?.length) block.columnWidths = columnWidths;
  // Stays in the unit that `widthType` names, and a width of 0 is kept.
  if (attrs.width !== null) block.width = attrs.width;
  if (attrs.widthType) block.widthType = attrs.widthType;
  if (attrs.justification) block.justification = attrs.justification;
  const indent = getIndent(attrs, options);
  if (indent !== 0) block.indent = indent;
  if (attrs.floating) block.floating = convertFloating(attrs.floating);
  return block;
}

/**
 * With `alignsTableText` it is the text that stands at the indent, so the edge moves left by the
 * padding: 24 pixels with a padding of 10 give 14, and no indent with the default padding gives
 * -7. An indent that is not in twips counts as 0.
 */
function getIndent(
  { cellMargins, _originalFormatting }: TableAttrs,
  { settings }: FlowOptions,
): number {
  const { indent } = _originalFormatting ?? {};
  const own = indent?.type === "dxa" ? twipsToPixels(indent.value) : 0;
  return settings?.alignsTableText ? own - convertPadding(cellMargins).left : own;
}

/** The grid of a table that has none stored, or undefined when a cell does not tell its width. */
function widthsOfFirstRow([row]: readonly FlowTableRow[]): number[] | undefined {
  if (!row?.cells.every((cell) => cell.width)) return undefined;
  // A cell over several columns gives each an equal share: 96 pixels over two columns are 48 and
  // 48.
  return row.cells.flatMap(({ width = 0, colSpan = 1 }) => Array(colSpan).fill(width / colSpan));
}

/**
 * The fields that are lengths in twips; whatever else a floating table has is copied as it stands.
 */
const FLOATING_LENGTHS = [
  "tblpX",
  "tblpY",
  "topFromText",
  "bottomFromText",
  "leftFromText",
  "rightFromText",
] as const;

function convertFloating(properties: FloatingTableProperties): FloatingTablePosition {
  // A copy, so that the conversion to pixels does not write into the attributes of the node.
  const floating: FloatingTablePosition = { ...properties };
  for (const name of FLOATING_LENGTHS) {
    const twips = properties[name];
    if (twips !== undefined) floating[name] = twipsToPixels(twips);
  }
  return floating;
}

/**
 * A row is built anew each time, even for an unchanged node; reuse begins with its cells.
 */
export function convertTableRow(
  node: Node,
  startPos: number,
  options: FlowOptions,
  before?: Converted<FlowTableRow>,
): FlowTableRow {
  const cellsBefore = { node: before?.node, results: before?.result.cells };
  const cells = convertChildren(node, startPos, cellsBefore, (cell, pos, cellBefore) =>
    convertTableCell(cell, pos, options, cellBefore),
  );
  const { height, heightRule, isHeader, markChange, _originalFormatting } = tableRowAttrs(node);
  const row: FlowTableRow = { cells };
  if (height) row.height = twipsToPixels(height);
  if (heightRule) row.heightRule = heightRule;
  if (_originalFormatting?.cantSplit) row.cantSplit = true;
  const { gridBefore } = _originalFormatting ?? {};
  if (gridBefore) row.columnsBefore = gridBefore;
  // A row can also be a heading for its looks alone: then its cells are headings.
  const isMarked = _originalFormatting?.header || node.firstChild?.type.name === "tableCell";
  // A row whose first cell is a heading cell is repeated only if the file's own formatting marks
  // it as a header.
  if (isHeader && isMarked) row.isRepeated = true;
  if (markChange) row.revisionId = markChange.info.id;
  return row;
}

export function convertTableCell(
  node: Node,
  startPos: number,
  options: FlowOptions,
  before?: Converted<FlowTableCell>,
): FlowTableCell {
  // Nodes are immutable, so the same object means the same content, and only the position can
  // differ. The options are not compared: a caller that changes them must not pass `before`.
  if (before?.node === node) {
    // The content of a cell begins one position after the cell itself.
    moveBlocksTo(startPos + 1, before.result.blocks);
    return before.result;
  }
  const blocksBefore = { node: before?.node, results: before?.result.blocks };
  const blocks = convertChildren(node, startPos, blocksBefore, (child, pos, blockBefore) =>
    convertCellBlock(child, pos, options, blockBefore),
  );

  const attrs = tableCellAttrs(node);
  const cell: FlowTableCell = {
    blocks,
    colSpan: attrs.colspan,
    rowSpan: attrs.rowspan,
    padding: convertPadding(attrs.margins),
  };
  // Widths of other types are no twips.
  const isInTwips = attrs.widthType === null || attrs.widthType === "dxa";
  // A cell without a width here also keeps `widthsOfFirstRow` from giving a grid.
  if (attrs.width && isInTwips) cell.width = twipsToPixels(attrs.width);
  if (attrs.verticalAlign) cell.verticalAlign = attrs.verticalAlign;
  if (attrs.backgroundColor) cell.background = `#${attrs.backgroundColor}`;
  const borders = extractCellBorders(attrs);
  if (borders) cell.borders = borders;
  return cell;
}

function convertCellBlock(
  node: Node,
  startPos: number,
  options: FlowOptions,
  before?: Converted<ParagraphBlock | TableBlock>,
): ParagraphBlock | TableBlock {
  // Reached when the cell has changed but this block has not, as when its neighbour is typed in.
  // `startPos` is that of the block itself, so nothing is added.
  if (before?.node === node) {
    moveBlocksTo(startPos, [before.result]);
    return before.result;
  }
  // A changed table can still reuse its inner cells, so it gets `before`; a changed paragraph is
  // converted as a whole.
  return node.type.name === "table"
    ? convertTable(node, startPos, options, before)
    : withPicturesInText(convertParagraph(node, startPos, options));
}

function moveBlocksTo(pos: number, blocks: readonly FlowBlock[]): void {
  // The blocks come from unchanged content, so the distance of the first holds for all: from 41 to
  // 44, everything moves by 3. An empty list gives 0.
  const distance = pos - (blocks[0]?.pmStart ?? pos);
  if (distance !== 0) moveBlocks(blocks, distance);
}

/** A cell has no room beside its text: what floats in the file stands in the line here. */
function withPicturesInText(paragraph: ParagraphBlock): ParagraphBlock {
  // Changes the runs in place. Reused paragraphs have been through this already and do not come
  // here again.
  for (const run of paragraph.runs) {
    if (run.kind !== "image" || !isPlacedImageRun(run)) continue;
    Object.assign(run, { wrapType: "inline", displayMode: "inline" });
    delete run.position;
  }
  return paragraph;
}

/**
 * Each side falls back on its own, and only when it is undefined, so a margin of 0 stays 0.
 */
function convertPadding(margins: SideMargins | null): NonNullable<FlowTableCell["padding"]> {
  const { top, right, bottom, left } = margins ?? {};
  return {
    top: top === undefined ? DEFAULT_CELL_PADDING_Y : twipsToPixels(top),
    right: right === undefined ? DEFAULT_CELL_PADDING_X : twipsToPixels(right),
    bottom: bottom === undefined ? DEFAULT_CELL_PADDING_Y : twipsToPixels(bottom),
    left: left === undefined ? DEFAULT_CELL_PADDING_X : twipsToPixels(left),
  };
}
