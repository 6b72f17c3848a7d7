/*
 * Builds the thin strips over a table fragment's edges by which its columns and rows are resized.
 * Positions come from the table's grid, and every strip goes through one function that makes it a
 * part for the painter, with data attributes that tell which row or column it resizes.
 */
import type { TableGrid } from "../measure/tableGrid";
import type { TableFragment } from "../paginate/documentLayout";
import { createPaintedElement, setAttributes, TABLE_CLASS_NAMES } from "./paintedPage";
import type { PagePart } from "./paintParts";

/** Pixels across an edge, half of them on either side. */
const HANDLE_SIZE = 6;

/** The strips with which the author drags a table's inner columns. */
export function createColumnHandles(
  fragment: TableFragment,
  { columnLefts }: TableGrid,
  document: Document,
): PagePart[] {
  // Left edges of 0, 100, 250 and 400 leave 100 and 250, with the indices 0 and 1: the column that
  // ends at that edge.
  const innerEdges = columnLefts.slice(1, -1);
  return innerEdges.map((x, index) =>
    createHandle(document, fragment, TABLE_CLASS_NAMES.resizeHandle, columnStrip(x), {
      "data-column-index": index,
    }),
  );
}

/** The strips between the fragment's rows, and where the table ends those on its outer edges. */
export function createRowHandles(
  fragment: TableFragment,
  { rowTops, columnLefts, hiddenHeight }: TableGrid,
  document: Document,
): PagePart[] {
  const { fromRow, toRow, continuesOnNext } = fragment;
  // A row's bottom is the next entry in rowTops, and toRow is exclusive: from 2 to 5, entries 3, 4
  // and 5 are the bottoms of rows 2, 3 and 4.
  const rowBottoms = rowTops.slice(fromRow + 1, toRow + 1).map((bottom) => bottom - hiddenHeight);
  const handles = rowBottoms.slice(0, -1).map((y, index) =>
    createHandle(document, fragment, TABLE_CLASS_NAMES.rowResizeHandle, rowStrip(y), {
      "data-row-index": fromRow + index,
    }),
  );
  if (continuesOnNext) return handles;

  const { tableEdgeHandleBottom, tableEdgeHandleRight } = TABLE_CLASS_NAMES;
  const bottom = rowStrip(rowBottoms.at(-1) ?? 0);
  // Four left edges bound three columns, so the last column's index is 4 - 2 = 2.
  const right = columnStrip(columnLefts.at(-1) ?? 0);
  return [
    ...handles,
    createHandle(document, fragment, tableEdgeHandleBottom, bottom, {
      "data-row-index": toRow - 1,
      "data-is-edge": "bottom",
    }),
    createHandle(document, fragment, tableEdgeHandleRight, right, {
      "data-column-index": columnLefts.length - 2,
      "data-is-edge": "right",
    }),
  ];
}

/**
 * Centred on the edge: at 100 the strip reaches from 97 to 103.
 */
const columnStrip = (x: number) => ({
  left: `${x - HANDLE_SIZE / 2}px`,
  top: "0",
  width: `${HANDLE_SIZE}px`,
  height: "100%",
  cursor: "col-resize",
});

const rowStrip = (y: number) => ({
  left: "0",
  top: `${y - HANDLE_SIZE / 2}px`,
  width: "100%",
  height: `${HANDLE_SIZE}px`,
  cursor: "row-resize",
});

function createHandle(
  document: Document,
  { blockId, pmStart }: TableFragment,
  className: string,
  strip: Partial<CSSStyleDeclaration>,
  attributes: Readonly<Record<string, string | number>>,
): PagePart {
  // The block id and start position are not part of the source; update writes them, so they can
  // change on a strip that stays in place.
  return {
    source: [className, strip.left, strip.top, ...Object.values(attributes)],
    paint() {
      const handle = createPaintedElement(document, "div", className, {
        position: "absolute",
        zIndex: "10",
        ...strip,
      });
      setAttributes(handle, attributes);
      return handle;
    },
    update: (handle) =>
      setAttributes(handle, { "data-table-block-id": blockId, "data-table-pm-start": pmStart }),
  };
}
