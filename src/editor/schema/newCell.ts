import type { Node } from "prosemirror-model";
import type { EditorSchema } from "./editorSchema";
import { type TableCellAttrs, tableCellAttrs } from "./nodeAttrs";

/** An empty cell that looks like the template. */
export function createCellLike(template: Node, overrides?: Partial<TableCellAttrs>): Node {
  const { nodes }: EditorSchema = template.type.schema;
  const attrs = buildCellAttrsFromTemplate(template, overrides);
  return nodes.tableCell.create(attrs, nodes.paragraph.create());
}

/** Leaves out the formatting as read: a new cell is saved from its attributes alone. */
export function buildCellAttrsFromTemplate(
  template: Node,
  overrides: Partial<TableCellAttrs> = {},
): TableCellAttrs {
  return {
    ...tableCellAttrs(template),
    rowspan: 1,
    _originalFormatting: null,
    ...overrides,
  };
}
