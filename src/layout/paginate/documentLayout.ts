import type { NumberedPages } from "./pageNumbers";
import type { RowCut } from "./splitRow";

/**
 * Where everything stands on the pages. Lengths are CSS pixels; page coordinates start at the
 * page's top left corner.
 */
export interface DocumentLayout {
  pageSize: PageSize;
  /** Never empty. */
  pages: LayoutPage[];
  columns?: PageColumns;
  pageGap?: number;
  /** Absent or empty where the pages bear the numbers of their sheets. */
  numberedPages?: readonly NumberedPages[];
}

export interface PageSize {
  w: number;
  h: number;
}

/** Distances from the page's edges: to the content, and to the header and footer boxes. */
export interface PageMargins {
  top: number;
  right: number;
  bottom: number;
  left: number;
  header: number;
  footer: number;
}

export interface PageColumns {
  count: number;
  gap: number;
}

export interface LayoutPage {
  /** Counts from 1. */
  number: number;
  fragments: PageFragment[];
  margins: PageMargins;
  size: PageSize;
  footnoteReservedHeight?: number;
  footnoteIds?: number[];
}

/** The part of a block that stands on one page. `pmStart` and `pmEnd` are those of the whole block. */
export type PageFragment = ParagraphFragment | TableFragment | ImageFragment;

interface FragmentBase {
  blockId: string;
  x: number;
  y: number;
  width: number;
  height: number;
  pmStart?: number;
  pmEnd?: number;
  /** How far behind `pmStart` its first line or row begins, when there are some before it, */
  textStart?: number;
  /** and where those of the next page do, when there are some. */
  textEnd?: number;
}

export interface ParagraphFragment extends FragmentBase {
  kind: "paragraph";
  fromLine: number;
  /** Exclusive, as is `toRow`. */
  toLine: number;
  continuesFromPrev?: boolean;
  continuesOnNext?: boolean;
}

export interface TableFragment extends FragmentBase {
  kind: "table";
  fromRow: number;
  toRow: number;
  continuesFromPrev?: boolean;
  continuesOnNext?: boolean;
  isFloating?: boolean;
  /** So many rows from the start of the table stand once more above those of the fragment. */
  repeatedRows?: number;
  /** Of a first row that began on the page before, and of a last one that goes on. */
  firstRowFrom?: RowCut;
  lastRowTo?: RowCut;
  /** Absent when they are those of the measured rows. */
  rowHeights?: readonly number[];
}

export interface ImageFragment extends FragmentBase {
  kind: "image";
  isAnchored?: boolean;
  zIndex?: number;
}
