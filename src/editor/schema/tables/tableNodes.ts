/*
 * Defines the nodes of tables: what may stand in them, their attributes, and how they are read
 * from HTML and drawn to it. The tableRole of a node is what prosemirror-tables knows it by. HTML
 * carries only some of the attributes, and the rest take their defaults when it is parsed.
 * createTableExtensions hands out the four nodes together with the plugin that works on them.
 */
import type { Node, NodeSpec } from "prosemirror-model";
import { createNodeExtension, type EditorExtension } from "../base/extension";
import {
  type TableAttrs,
  type TableCellAttrs,
  type TableRowAttrs,
  tableAttrs,
  tableCellAttrs,
  tableRowAttrs,
} from "../base/nodeAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";
import { TablePluginExtension } from "./tablePlugin";
import { buildCellStyles, buildTableStyles, twipsToWholePixels } from "./tableStyle";

export const tableSpec: NodeSpec = {
  group: "block",
  content: "tableRow+",
  tableRole: "table",
  isolating: true,
  attrs: specAttrs<TableAttrs>({
    styleId: null,
    width: null,
    widthType: null,
    justification: null,
    columnWidths: null,
    floating: null,
    cellMargins: null,
    look: null,
    _originalFormatting: null,
    _origins: null,
    _definitions: null,
  }),
  parseDOM: [
    { tag: "table", getAttrs: (element) => readDataAttrs(element, ["styleId", "justification"]) },
  ],
  toDOM(node) {
    const attrs = tableAttrs(node);
    return [
      "table",
      {
        class: "docx-table",
        "data-style-id": attrs.styleId || null,
        style: buildTableStyles(attrs).join("; "),
      },
      ["tbody", 0],
    ];
  },
};

/**
 * At least one cell is required, so a row cannot consist solely of places covered from above;
 * rowRange throws for such a row.
 */
export const tableRowSpec: NodeSpec = {
  content: "(tableCell | tableHeader)+",
  tableRole: "row",
  attrs: specAttrs<TableRowAttrs>({
    height: null,
    heightRule: null,
    isHeader: false,
    markChange: null,
    _originalFormatting: null,
    _origins: null,
  }),
  parseDOM: [{ tag: "tr" }],
  toDOM(node) {
    const { height } = tableRowAttrs(node);
    return ["tr", { style: height ? `height: ${twipsToWholePixels(height)}px` : null }, 0];
  },
};

/**
 * Shared by cells and header cells, so that one can become the other without losing attributes.
 * The toolkit works with colspan, rowspan and colwidth under these names.
 */
const cellAttrs = specAttrs<TableCellAttrs>({
  colspan: 1,
  rowspan: 1,
  colwidth: null,
  width: null,
  widthType: null,
  verticalAlign: null,
  backgroundColor: null,
  borders: null,
  margins: null,
  textDirection: null,
  noWrap: false,
  markChange: null,
  _originalFormatting: null,
  _origins: null,
});

/**
 * A cell holds at least one block, which may be a table, so code that walks through a table can
 * meet another one inside.
 */
export const tableCellSpec: NodeSpec = {
  content: "(paragraph | table)+",
  tableRole: "cell",
  isolating: true,
  attrs: cellAttrs,
  parseDOM: [{ tag: "td", getAttrs: readCell }],
  toDOM: (node) => ["td", cellElement(node, "docx-table-cell", []), 0],
};

export const tableHeaderSpec: NodeSpec = {
  ...tableCellSpec,
  tableRole: "header_cell",
  parseDOM: [{ tag: "th", getAttrs: readCell }],
  toDOM: (node) => ["th", cellElement(node, "docx-table-header", ["font-weight: bold"]), 0],
};

/**
 * A rowspan of 0, which HTML allows, becomes 1. The data names are those that cellElement writes,
 * so the two must change together.
 */
function readCell(element: HTMLElement) {
  const cell = element as HTMLTableCellElement;
  return {
    colspan: cell.colSpan || 1,
    rowspan: cell.rowSpan || 1,
    verticalAlign: cell.dataset.valign || null,
    backgroundColor: cell.dataset.bgcolor || null,
  };
}

/**
 * An attribute of null is left out of the element, so a span of 1 does not appear. The given
 * styles come first, and in a conflict those from the attributes win.
 */
function cellElement(node: Node, className: string, styles: readonly string[]) {
  const attrs = tableCellAttrs(node);
  return {
    class: className,
    colspan: attrs.colspan > 1 ? attrs.colspan : null,
    rowspan: attrs.rowspan > 1 ? attrs.rowspan : null,
    "data-valign": attrs.verticalAlign,
    "data-bgcolor": attrs.backgroundColor || null,
    style: [...styles, ...buildCellStyles(attrs)].join("; "),
  };
}

/**
 * The content expressions above refer to the nodes by schemaNodeName, so a new name must be
 * entered there too.
 */
export const TableNodeExtension = createNodeExtension({
  name: "table",
  schemaNodeName: "table",
  nodeSpec: tableSpec,
});
export const TableRowExtension = createNodeExtension({
  name: "tableRow",
  schemaNodeName: "tableRow",
  nodeSpec: tableRowSpec,
});
export const TableCellExtension = createNodeExtension({
  name: "tableCell",
  schemaNodeName: "tableCell",
  nodeSpec: tableCellSpec,
});
export const TableHeaderExtension = createNodeExtension({
  name: "tableHeader",
  schemaNodeName: "tableHeader",
  nodeSpec: tableHeaderSpec,
});

export const createTableExtensions = (): EditorExtension[] => [
  TableNodeExtension(),
  TableRowExtension(),
  TableCellExtension(),
  TableHeaderExtension(),
  TablePluginExtension(),
];
