import { formatNumber } from "../../model/listMarkers";
import type { FlowBlock } from "../flow/flowBlock";
import type { LayoutPage } from "./documentLayout";
import type { PageSection } from "./pageSections";
import { getTextRange } from "./textOnPages";

/** Pages that are counted on from one number, in one form. */
export interface NumberedPages {
  /** The sheet with which they begin. */
  firstPage: number;
  firstNumber: number;
  /** A number format of the file format; digits when absent. */
  format?: string;
}

const PLAIN: NumberedPages = { firstPage: 1, firstNumber: 1 };

/** In the order of the pages; empty where these simply bear the numbers of their sheets. */
export function listNumberedPages(
  pages: readonly LayoutPage[],
  blocks: readonly FlowBlock[],
  sections: readonly PageSection[],
): NumberedPages[] {
  const numbered: NumberedPages[] = [];
  if (!sections.some(({ pageNumbers }) => pageNumbers)) return numbered;
  let start = 0;
  for (const { end, pageNumbers: { start: ownNumber, format } = {} } of sections) {
    const pos = blocks[start]?.pmStart ?? 0;
    const getStart = ({ fragments: [first] }: LayoutPage) =>
      first ? getTextRange(first).start : -1;
    const page = start === 0 ? pages[0] : pages.find((one) => getStart(one) >= pos);
    start = end;
    if (!page) break;
    const { number: firstPage } = page;
    // One that begins in the midst of a page goes on with the numbers before it.
    const isRestart = firstPage === 1 || getStart(page) === pos;
    const firstNumber = (isRestart ? ownNumber : undefined) ?? countOn(numbered, firstPage);
    numbered.push({ firstPage, firstNumber, format });
  }
  return numbered;
}

/** The number of a sheet as it is printed. */
export const printNumber = (numbered: readonly NumberedPages[], page: number): string =>
  formatNumber(countOn(numbered, page), findNumbering(numbered, page).format ?? "decimal");

function countOn(numbered: readonly NumberedPages[], page: number): number {
  const { firstPage, firstNumber } = findNumbering(numbered, page);
  return firstNumber + page - firstPage;
}

const findNumbering = (numbered: readonly NumberedPages[], page: number) =>
  numbered.findLast(({ firstPage }) => firstPage <= page) ?? PLAIN;
