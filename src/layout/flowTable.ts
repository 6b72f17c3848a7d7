/*
 * Turns a table node of the editor into the block that is laid out, from the table down through
 * rows and cells to their paragraphs. A table inside a cell goes through the same path again, so
 * tables nest to any depth. Each level is handed its own document position and works out those of
 * its children from it. Lengths given in twips become pixels on the way, and optional properties
 * are set only where the node has a value for them.
 */
import type { Node } from "prosemirror-model";
import {
  type SideMargins,
  tableAttrs,
  tableCellAttrs,
  tableRowAttrs,
} from "../editor/schema/nodeAttrs";
import type { FloatingTableProperties } from "../model/table";
import { twipsToPixels } from "../model/units";
import { nextBlockId } from "./blockIds";
import { isPlacedImageRun } from "./floatingZones";
import type {
  FloatingTablePosition,
  FlowTableCell,
  FlowTableRow,
  ParagraphBlock,
  TableBlock,
} from "./flowBlock";
import { extractCellBorders } from "./flowBorders";
import type { FlowOptions } from "./flowOptions";
import { convertParagraph } from "./flowParagraph";

/** Pixels, for the sides on which a cell has no margin of its own. */
export const DEFAULT_CELL_PADDING_X = 7;
export const DEFAULT_CELL_PADDING_Y = 1;

export function convertTable(node: Node, startPos: number, options: FlowOptions): TableBlock {
  const rows: FlowTableRow[] = [];
  node.forEach((row, offset) => {
    if (row.type.name === "tableRow") {
      // The 1 steps over the opening token of the node, and the offset counts from the start of
      // its content. Rows and cells do the same: for a table at 10, the first row stands at 11,
      // its first cell at 12 and the first paragraph in it at 13.
      rows.push(convertTableRow(row, startPos + 1 + offset, options));
    }
  });
  const pmEnd = startPos + node.nodeSize;
  // The id is drawn after the rows are built, so a nested table draws its id before the table
  // around it.
  const block: TableBlock = { kind: "table", id: nextBlockId(), rows, pmStart: startPos, pmEnd };

  const attrs = tableAttrs(node);
  // A stored grid wins even when it is empty: the first row is asked only when there is none, and
  // an empty grid leaves the widths unset.
  const columnWidths = attrs.columnWidths?.map(twipsToPixels) ?? widthsOfFirstRow(rows);
  if (columnWidths?.length) block.columnWidths = columnWidths;
  // Stays in the unit that widthType names, and a width of 0 is kept.
  if (attrs.width !== null) block.width = attrs.width;
  if (attrs.widthType) block.widthType = attrs.widthType;
  if (attrs.justification) block.justification = attrs.justification;
  const { indent } = attrs._originalFormatting ?? {};
  if (indent?.type === "dxa" && indent.value) block.indent = twipsToPixels(indent.value);
  if (attrs.floating) block.floating = convertFloating(attrs.floating);
  return block;
}

/** The grid of a table that has none stored, or undefined when a cell does not tell its width. */
function widthsOfFirstRow([row]: readonly FlowTableRow[]): number[] | undefined {
  // A width of 0 counts as not told. One such cell is enough to give up the whole grid, as the
  // columns would no longer match the cells.
  if (!row?.cells.every((cell) => cell.width)) return undefined;
  // A cell over several columns shares its width evenly among them: 200 pixels over 2 columns give
  // 100 and 100.
  return row.cells.flatMap(({ width = 0, colSpan = 1 }) => Array(colSpan).fill(width / colSpan));
}

/**
 * The properties that hold twips; the others are copied as they are.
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
  const floating: FloatingTablePosition = { ...properties };
  for (const name of FLOATING_LENGTHS) {
    const twips = properties[name];
    // The test is for undefined, so that a distance of 0 is kept. The conversion writes to the
    // copy, and the attributes of the node stay as they were.
    if (twips !== undefined) floating[name] = twipsToPixels(twips);
  }
  return floating;
}

export function convertTableRow(node: Node, startPos: number, options: FlowOptions): FlowTableRow {
  const cells: FlowTableCell[] = [];
  node.forEach((cell, offset) => {
    cells.push(convertTableCell(cell, startPos + 1 + offset, options));
  });
  const { height, heightRule, isHeader, _originalFormatting } = tableRowAttrs(node);
  const row: FlowTableRow = { cells };
  if (height) row.height = twipsToPixels(height);
  if (heightRule) row.heightRule = heightRule;
  if (_originalFormatting?.cantSplit) row.cantSplit = true;
  // A row can also be a heading for its looks alone: then its cells are headings.
  const isMarked = _originalFormatting?.header || node.firstChild?.type.name === "tableCell";
  if (isHeader && isMarked) row.isRepeated = true;
  return row;
}

export function convertTableCell(
  node: Node,
  startPos: number,
  options: FlowOptions,
): FlowTableCell {
  const blocks: FlowTableCell["blocks"] = [];
  node.forEach((child, offset) => {
    const pos = startPos + 1 + offset;
    if (child.type.name === "paragraph") {
      // Other children than paragraphs and tables leave no block, but their size still counts in
      // the offsets of those behind them.
      blocks.push(withPicturesInText(convertParagraph(child, pos, options)));
    }
    if (child.type.name === "table") blocks.push(convertTable(child, pos, options));
  });

  const attrs = tableCellAttrs(node);
  const cell: FlowTableCell = {
    blocks,
    colSpan: attrs.colspan,
    rowSpan: attrs.rowspan,
    padding: convertPadding(attrs.margins),
  };
  // Widths of other types are no twips.
  const isInTwips = attrs.widthType === null || attrs.widthType === "dxa";
  if (attrs.width && isInTwips) cell.width = twipsToPixels(attrs.width);
  if (attrs.verticalAlign) cell.verticalAlign = attrs.verticalAlign;
  if (attrs.backgroundColor) cell.background = `#${attrs.backgroundColor}`;
  const borders = extractCellBorders(attrs);
  if (borders) cell.borders = borders;
  return cell;
}

/** A cell has no room beside its text: what floats in the file stands in the line here. */
function withPicturesInText(paragraph: ParagraphBlock): ParagraphBlock {
  for (const run of paragraph.runs) {
    if (run.kind !== "image" || !isPlacedImageRun(run)) continue;
    // Changes the run in place, so the paragraph that is returned is the one that came in. The
    // position goes too, since a picture in the line has no place of its own.
    Object.assign(run, { wrapType: "inline", displayMode: "inline" });
    delete run.position;
  }
  return paragraph;
}

/**
 * Each side falls back by itself: a margin of 0 stays 0, and only a missing one gets the default.
 */
function convertPadding(margins: SideMargins | null): FlowTableCell["padding"] {
  const { top, right, bottom, left } = margins ?? {};
  return {
    top: top === undefined ? DEFAULT_CELL_PADDING_Y : twipsToPixels(top),
    right: right === undefined ? DEFAULT_CELL_PADDING_X : twipsToPixels(right),
    bottom: bottom === undefined ? DEFAULT_CELL_PADDING_Y : twipsToPixels(bottom),
    left: left === undefined ? DEFAULT_CELL_PADDING_X : twipsToPixels(left),
  };
}
