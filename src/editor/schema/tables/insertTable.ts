/*
 * Builds a table of equal columns and inserts it behind the block with the cursor, followed by a
 * paragraph that continues the text. `insertTable` gathers what it needs from the state before the
 * change: the place, the line colour, the room in a surrounding cell and the paragraph formatting.
 * `createTable` makes the nodes from such values alone and does not look at the selection. The
 * cursor is set last, since its position counts in the changed document.
 */
import type { Node } from "prosemirror-model";
import { type EditorState, TextSelection } from "prosemirror-state";
import type { EditorSchema } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";
import { findCellInfo } from "../base/findCellInfo";
import { markAttrs } from "../base/markAttrs";
import { type ParagraphAttrs, paragraphAttrs, tableCellAttrs } from "../base/nodeAttrs";
import { attrsOfStyle, createParagraph } from "../base/paragraphStyles";
import { createNextParagraph } from "../paragraphs/nextParagraph";
import { DEFAULT_TABLE_WIDTH, tableWidthInTwips } from "./tableWidth";

/** Twips. */
export const DEFAULT_ROW_HEIGHT = 360;

const CELL_MARGINS = 216;
const MIN_NESTED_WIDTH = 360;

/**
 * Puts a table behind the paragraph or table with the cursor, and the cursor into its first cell. On a
 * page with less than the usual room, `textWidth` says how many twips the text has.
 */
export const insertTable =
  (rows: number, cols: number, textWidth = DEFAULT_TABLE_WIDTH): EditorCommand =>
  (state, dispatch) => {
    if (!dispatch) return true;
    const { nodes }: EditorSchema = state.schema;
    const at = posBehindBlock(state);
    const next = createNextParagraph(state);
    // The width of a surrounding cell goes before `textWidth`, which can narrow the table but not
    // widen it past the default.
    const table = createTable(state.schema, {
      rows: Math.max(1, rows),
      cols: Math.max(1, cols),
      borderColor: textColor(state),
      width: availableWidth(state) ?? Math.min(textWidth, DEFAULT_TABLE_WIDTH),
      paragraph: {
        ...attrsOfStyle(state),
        defaultTextFormatting: paragraphAttrs(next).defaultTextFormatting,
      },
    });
    // Tables side by side would become one table in the file.
    const followsTable = state.doc.resolve(at).nodeBefore?.type === nodes.table;
    const before = followsTable ? [createParagraph(state)] : [];
    const tr = state.tr.insert(at, [...before, table, next]);
    const tablePos = at + (before[0]?.nodeSize ?? 0);
    // Four steps in, past the openings of table, row, cell and paragraph.
    tr.setSelection(TextSelection.create(tr.doc, tablePos + 4));
    dispatch(tr.scrollIntoView());
    return true;
  };

interface NewTable {
  rows: number;
  /**
   * At least 1, as the width is divided by it; `insertTable` sees to that for its own calls.
   */
  cols: number;
  /** Hex digits. */
  borderColor?: string;
  /** Twips. */
  width?: number;
  /** Of those in the cells. */
  paragraph?: Partial<ParagraphAttrs>;
}

export function createTable({ nodes }: EditorSchema, newTable: NewTable): Node {
  const { rows, cols, borderColor = "000000", width = DEFAULT_TABLE_WIDTH, paragraph } = newTable;
  // 1000 twips over 3 columns give 333 each, while the table itself keeps 1000.
  const columnWidth = Math.floor(width / cols);
  const border = { style: "single", size: 4, color: { rgb: borderColor } };
  const cellAttrs = {
    width: columnWidth,
    widthType: "dxa",
    borders: { top: border, bottom: border, left: border, right: border },
  };
  const rowAttrs = { height: DEFAULT_ROW_HEIGHT, heightRule: "atLeast" };
  const columnWidths = Array.from({ length: cols }, () => columnWidth);
  const createRow = () =>
    nodes.tableRow.create(
      rowAttrs,
      columnWidths.map(() => nodes.tableCell.create(cellAttrs, nodes.paragraph.create(paragraph))),
    );
  return nodes.table.create(
    { columnWidths, width, widthType: "dxa" },
    Array.from({ length: rows }, createRow),
  );
}

function posBehindBlock({ schema, selection: { $from } }: EditorState): number {
  const { nodes }: EditorSchema = schema;
  // From the inside out, so a cursor in a cell's paragraph puts the table into that cell. With
  // whole cells selected, no paragraph surrounds `$from` and the place is behind their table.
  // Depth 0 is the document, which has no position behind it.
  for (let depth = $from.depth; depth > 0; depth--) {
    const { type } = $from.node(depth);
    if (type === nodes.paragraph || type === nodes.table) return $from.after(depth);
  }
  return $from.pos;
}

function textColor({ schema, storedMarks, selection }: EditorState): string | undefined {
  const { marks }: EditorSchema = schema;
  // Stored marks go first, even as an empty list, because the next typed text will have them.
  for (const mark of storedMarks ?? selection.$from.marks()) {
    const rgb = mark.type === marks.textColor && markAttrs<"textColor">(mark).rgb;
    if (rgb) return rgb;
  }
  return undefined;
}

function availableWidth(state: EditorState): number | undefined {
  const info = findCellInfo(state);
  if (!info) return undefined;
  const { $from } = state.selection;
  const { width, widthType } = tableCellAttrs($from.node(info.cellDepth));
  // Without a width on the cell the caller falls back to that of the text.
  if (!width) return undefined;
  const cellWidth =
    widthType === "pct"
      ? Math.floor((width / 100) * tableWidthInTwips($from.node(info.tableDepth)))
      : width;
  // A cell of 500 twips would leave 284 and so gives 360.
  return Math.max(MIN_NESTED_WIDTH, cellWidth - CELL_MARGINS);
}
