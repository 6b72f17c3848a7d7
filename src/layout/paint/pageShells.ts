import type { LayoutPage, PageSize } from "../paginate/documentLayout";
import { forgetMoves } from "./movedPages";
import { buildPageRenderArgs, createPage, renderPageParts } from "./pagePainting";
import { type RenderPagesOptions, setAttributes } from "./paintedPage";
import { paintParts } from "./paintParts";

/** What a page shell shows, or will show once it is near the view. */
export interface PageShellData {
  page: LayoutPage;
  /** Counts from 0. */
  index: number;
  rendered: boolean;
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
      model = createPage(page, options);
    }
    const shell = model.cloneNode() as HTMLElement;
    const index = firstIndex + shells.size;
    setAttributes(shell, { "data-page-number": page.number, "data-page-index": index });
    shells.set(shell, { page, index, rendered: false });
  }
  return shells;
}

/** Paints an empty shell. */
export function populatePageShell(
  shell: Element,
  pageDataMap: PageDataMap,
  totalPages: number,
  options: RenderPagesOptions,
): void {
  if (!pageDataMap.get(shell)?.rendered) {
    repopulatePageContent(shell, pageDataMap, totalPages, options);
  }
}

/** Paints a shell, whatever it shows. */
export function repopulatePageContent(
  shell: Element,
  pageDataMap: PageDataMap,
  totalPages: number,
  options: RenderPagesOptions,
): void {
  const data = pageDataMap.get(shell);
  if (!data) return;
  const { context, pageOptions } = buildPageRenderArgs(data.page, totalPages, options);
  forgetMoves(shell);
  renderPageParts(shell, data.page, context, pageOptions);
  data.rendered = true;
}

export function depopulatePageShell(shell: Element, pageDataMap: PageDataMap): void {
  const data = pageDataMap.get(shell);
  if (!data?.rendered) return;
  forgetMoves(shell);
  paintParts(shell, []);
  data.rendered = false;
}
