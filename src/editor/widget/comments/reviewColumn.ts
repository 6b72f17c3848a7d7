import type { CSSProperties } from "react";
import { getPageSize } from "../../../layout/paginate/pageGeometry";
import { listPageSetups } from "../../../layout/paginate/pageSections";
import type { Document } from "../../../model/document";
import { SIDEBAR_SHIFT } from "../../paged/pipeline/getViewportStyle";
import type { OpenDocument } from "../OpenDocument";

// The column beside the pages. All widths are pixels on the screen.

export const SIDEBAR_WIDTH = 340;
const LEAST_WIDTH = 240;
/** From the page to its notes, which a line bridges. */
const GAP = 12;

/** Of the widest page. */
export function getPageWidth({ package: { document } }: Document, zoom: number): number {
  const setups = listPageSetups(document, document.finalSectionProperties);
  return Math.max(...setups.map((section) => getPageSize(section).w)) * zoom;
}

/** Within the root element of the pages. Where there is less room the notes are narrower. */
export function getColumnStyle(pageWidth: number): CSSProperties {
  const left = `50% + ${pageWidth / 2 + GAP - SIDEBAR_SHIFT}px`;
  return {
    left: `calc(${left})`,
    width: `clamp(${LEAST_WIDTH}px, 50% - ${pageWidth / 2 + 2 * GAP - SIDEBAR_SHIFT}px, ${SIDEBAR_WIDTH}px)`,
  };
}

/** In a narrower root the page, which makes way for the column, would lose its left edge. */
export const getLeastRootWidth = (pageWidth: number) =>
  pageWidth + 2 * (LEAST_WIDTH + 2 * GAP - SIDEBAR_SHIFT);

export function hasRoomForColumn({ contentElement, getDocument, zoom }: OpenDocument): boolean {
  const width = contentElement?.parentElement?.clientWidth ?? 0;
  return width >= getLeastRootWidth(getPageWidth(getDocument(), zoom));
}
