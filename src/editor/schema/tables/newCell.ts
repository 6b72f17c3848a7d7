import type { Node } from "prosemirror-model";
import type { EditorSchema } from "../base/editorSchema";
import { type TableCellAttrs, tableCellAttrs } from "../base/nodeAttrs";
import { createParagraphLike } from "../paragraphs/nextParagraph";

/** An empty cell that looks like the template, as will its text. */
export function createCellLike(template: Node, overrides?: Partial<TableCellAttrs>): Node {
  const { nodes }: EditorSchema = template.type.schema;
  const attrs = buildCellAttrsFromTemplate(template, overrides);
  const text = template.children.find(({ type }) => type === nodes.paragraph);
  const paragraph = text ? createParagraphLike(text) : nodes.paragraph.create();
  return nodes.tableCell.create(attrs, paragraph);
}

/** Leaves out the formatting as read: a new cell is saved from its attributes alone. */
export function buildCellAttrsFromTemplate(
  template: Node,
  overrides: Partial<TableCellAttrs> = {},
): TableCellAttrs {
  return {
    ...tableCellAttrs(template),
    rowspan: 1,
    markChange: null,
    _originalFormatting: null,
    _origins: null,
    ...overrides,
  };
}
