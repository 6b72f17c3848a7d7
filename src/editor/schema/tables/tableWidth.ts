import type { Node } from "prosemirror-model";
import { sum } from "../../../model/sum";
import { tableAttrs } from "../base/nodeAttrs";

/** Twips: the text width of a Letter page with margins of an inch. */
export const DEFAULT_TABLE_WIDTH = 9360;

/** The table's width in twips; when it is given in another unit, that of its columns. */
export function tableWidthInTwips(table: Node): number {
  const { width, widthType, columnWidths } = tableAttrs(table);
  if (width && (widthType === null || widthType === "dxa")) return width;
  return (widthType && sum(columnWidths ?? [])) || DEFAULT_TABLE_WIDTH;
}
