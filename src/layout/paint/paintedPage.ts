import type { PageBorders } from "../../model/section";
import type { Theme } from "../../model/theme";
import type { FlowBlock } from "../flow/flowBlock";
import type { FootnoteNumbers } from "../flow/renderContext";
import type { BlockMeasure } from "../measure/blockMeasure";
import type { HeaderFooterContent } from "../measure/headerFooterContent";
import type { PageFragment } from "../paginate/documentLayout";
import type { FootnoteRenderItem } from "../paginate/footnotes";
import type { NumberedPages } from "../paginate/pageNumbers";

/**
 * The painted page as its readers know it: mouse and caret, the overlays, the sidebars and printing
 * find everything by these class names and by the positions in `data-pm-start` and `data-pm-end`.
 */
export const PAGE_CLASS_NAMES = {
  page: "layout-page",
  content: "layout-page-content",
  header: "layout-page-header",
  footer: "layout-page-footer",
};

export const FRAGMENT_CLASS_NAMES = {
  fragment: "layout-fragment",
  paragraph: "layout-fragment-paragraph",
  table: "layout-fragment-table",
  image: "layout-fragment-image",
};

export const PARAGRAPH_CLASS_NAMES = {
  fragment: "layout-paragraph",
  line: "layout-line",
  run: "layout-run",
  text: "layout-run-text",
  tab: "layout-run-tab",
  image: "layout-run-image",
  lineBreak: "layout-run-linebreak",
};

export const TABLE_CLASS_NAMES = {
  table: "layout-table",
  row: "layout-table-row",
  cell: "layout-table-cell",
  cellContent: "layout-table-cell-content",
  resizeHandle: "layout-table-resize-handle",
  rowResizeHandle: "layout-table-row-resize-handle",
  tableEdgeHandleBottom: "layout-table-edge-handle-bottom",
  tableEdgeHandleRight: "layout-table-edge-handle-right",
};

export const IMAGE_CLASS_NAMES = {
  image: "layout-image",
  imageAnchored: "layout-image-anchored",
};

/** By block id; a map will do. */
export interface BlockLookup {
  get(blockId: string): { block: FlowBlock; measure: BlockMeasure } | undefined;
}

/** What the pages are painted with. Lengths are pixels. */
export interface RenderPagesOptions {
  /** Between the pages and around them; 24 when absent. */
  pageGap?: number;
  /** Where the elements are made. */
  document?: Document;
  pageClassName?: string;
  /** The top-level blocks that are not as they were at the last call. */
  changedBlockIndices?: ReadonlySet<number>;
  headerContent?: HeaderFooterContent;
  footerContent?: HeaderFooterContent;
  theme?: Theme;
  pageBorders?: PageBorders;
  /** From the page's edge to the header or footer; in place of the page's own margins. */
  headerDistance?: number;
  footerDistance?: number;
  /** By page number. */
  footnotesByPage?: ReadonlyMap<number, readonly FootnoteRenderItem[]>;
  footnoteNumbers?: FootnoteNumbers;
  numberedPages?: readonly NumberedPages[];
  blockLookup?: BlockLookup;
  showShadow?: boolean;
  showBorders?: boolean;
  pageBackground?: string;
}

/**
 * A new element with its styles inline: the pages have no style sheet, so that they can be printed
 * as they stand.
 */
export function createPaintedElement<Tag extends keyof HTMLElementTagNameMap>(
  document: Document,
  tag: Tag,
  className: string,
  style: Partial<CSSStyleDeclaration> = {},
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  if (className) element.className = className;
  Object.assign(element.style, style);
  return element;
}

/** Writes the attributes that have a value, unless they stand there already. */
export function setAttributes(
  element: Element,
  attributes: Readonly<Record<string, string | number | true | null | undefined>>,
): void {
  for (const name in attributes) {
    const value = attributes[name];
    if (value === undefined || value === null) continue;
    if (element.getAttribute(name) !== String(value)) element.setAttribute(name, String(value));
  }
}

/** The editing document's positions before and behind what the element shows. */
export function applyPmPositions(element: Element, pmStart?: number, pmEnd?: number): void {
  if (pmStart !== undefined) element.setAttribute("data-pm-start", String(pmStart));
  if (pmEnd !== undefined) element.setAttribute("data-pm-end", String(pmEnd));
}

/** Which part of which block the element shows. */
export function applyFragmentAttributes(element: Element, fragment: PageFragment): void {
  setAttributes(element, { "data-block-id": fragment.blockId });
  applyPmPositions(element, fragment.pmStart, fragment.pmEnd);
  if (fragment.kind === "paragraph") {
    setAttributes(element, {
      "data-from-line": fragment.fromLine,
      "data-to-line": fragment.toLine,
      "data-continues-from-prev": fragment.continuesFromPrev || undefined,
      "data-continues-on-next": fragment.continuesOnNext || undefined,
    });
  }
  if (fragment.kind === "table") {
    setAttributes(element, { "data-from-row": fragment.fromRow, "data-to-row": fragment.toRow });
  }
}
