import type { LayoutPage, PageSize } from "./documentLayout";
import { describePage } from "./pageFingerprint";
import { applyPageStyles } from "./pagePainting";
import { findContent, paintPage, repaintPage } from "./pageRepainting";
import {
  createPaintedElement,
  PAGE_CLASS_NAMES,
  type RenderPagesOptions,
  setAttributes,
} from "./paintedPage";

/** What a page shell shows, or will show once it is near the view. */
export interface PageShellData {
  page: LayoutPage;
  /** Counts from 0. */
  index: number;
  rendered: boolean;
  /** How the page was when it was last painted. */
  description?: string;
}

export type PageDataMap = ReadonlyMap<Element, PageShellData>;

/** Empty pages in page order. A long book has thousands of them, so one is made and copied. */
export function createPageShells(
  pages: readonly LayoutPage[],
  firstIndex: number,
  options: RenderPagesOptions,
): Map<HTMLElement, PageShellData> {
  const shells = new Map<HTMLElement, PageShellData>();
  let size: PageSize | undefined;
  let model: HTMLElement | undefined;
  for (const page of pages.slice(firstIndex)) {
    if (!model || size?.w !== page.size.w || size.h !== page.size.h) {
      size = page.size;
      model = createPageShell(size, options);
    }
    const shell = model.cloneNode() as HTMLElement;
    const index = firstIndex + shells.size;
    setAttributes(shell, { "data-page-number": page.number, "data-page-index": index });
    shells.set(shell, { page, index, rendered: false });
  }
  return shells;
}

function createPageShell(size: PageSize, options: RenderPagesOptions): HTMLElement {
  const { document = globalThis.document, pageClassName = PAGE_CLASS_NAMES.page } = options;
  const shell = createPaintedElement(document, "div", pageClassName);
  applyPageStyles(shell, size.w, size.h, options);
  return shell;
}

/** Paints an empty shell. */
export function populatePageShell(
  shell: Element,
  pageDataMap: PageDataMap,
  totalPages: number,
  options: RenderPagesOptions,
): void {
  const data = pageDataMap.get(shell);
  if (!data || data.rendered) return;
  shell.append(...paintPage(data.page, totalPages, options).children);
  data.rendered = true;
  data.description = describePage(data.page, options);
}

/** Paints a shell again that has been painted before. */
export function repopulatePageContent(
  shell: Element,
  pageDataMap: PageDataMap,
  totalPages: number,
  options: RenderPagesOptions,
): void {
  const data = pageDataMap.get(shell);
  if (!data) return;
  if (!findContent(shell)) {
    depopulatePageShell(shell, pageDataMap);
    populatePageShell(shell, pageDataMap, totalPages, options);
    return;
  }
  repaintPage(shell, data.page, totalPages, options);
  data.description = describePage(data.page, options);
}

export function depopulatePageShell(shell: Element, pageDataMap: PageDataMap): void {
  const data = pageDataMap.get(shell);
  if (!data?.rendered) return;
  shell.replaceChildren();
  data.rendered = false;
}
