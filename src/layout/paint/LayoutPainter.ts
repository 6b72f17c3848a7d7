/*
 * Turns a finished layout into page elements inside a container that the caller hands over.
 * `mount` has to come before `paint`, which renders every page anew, keeps the elements with their
 * page numbers and then swaps them in together. The kept list serves to find pages and scroll to
 * them until the next paint or `unmount`.
 */
import type { DocumentLayout, LayoutPage } from "../paginate/documentLayout";
import { buildPageRenderArgs, renderPage } from "./pagePainting";
import type { BlockLookup, RenderPagesOptions } from "./paintedPage";
import { applyContainerStyles } from "./renderPages";

export interface LayoutPainterOptions
  extends Pick<RenderPagesOptions, "pageGap" | "pageBackground" | "showShadow" | "document"> {
  containerBackground?: string;
}

/** Paints whole layouts into one container: the text alone, without headers, footers and notes. */
export class LayoutPainter {
  private container: HTMLElement | null = null;
  private blockLookup: BlockLookup = new Map();
  private pages: { number: number; element: HTMLElement }[] = [];
  private pageCount = 0;

  constructor(private readonly options: LayoutPainterOptions = {}) {}

  /**
   * Takes effect at the next `paint`; pages already painted stay as they are.
   */
  setBlockLookup(lookup: BlockLookup): void {
    this.blockLookup = lookup;
  }

  mount(container: HTMLElement): void {
    const { pageGap, containerBackground } = this.options;
    this.container = container;
    applyContainerStyles(container, pageGap);
    // Comes after the shared styles, so a given colour has the last word.
    if (containerBackground) container.style.backgroundColor = containerBackground;
    container.style.minHeight = "100%";
  }

  unmount(): void {
    this.container?.replaceChildren();
    this.container = null;
    this.pages = [];
  }

  paint(layout: DocumentLayout): void {
    if (!this.container) throw new Error("LayoutPainter: not mounted");
    this.pageCount = layout.pages.length;
    this.pages = layout.pages.map((page) => ({
      number: page.number,
      element: this.paintText(page, this.pageCount),
    }));
    this.container.replaceChildren(...this.pages.map(({ element }) => element));
  }

  private paintText(page: LayoutPage, pageCount: number): HTMLElement {
    const options = { ...this.options, blockLookup: this.blockLookup };
    const { context, pageOptions } = buildPageRenderArgs(page, pageCount, options);
    const painted = renderPage(page, context, pageOptions);
    // Only the page's first child is kept. The rest pattern copies the live `children` collection
    // into an array, so removing boxes does not make the loop skip some.
    const [, ...marginBoxes] = painted.children;
    for (const box of marginBoxes) box.remove();
    return painted;
  }

  getPageCount(): number {
    return this.pageCount;
  }

  getPageElement(index: number): HTMLElement | undefined {
    return this.pages[index]?.element;
  }

  /**
   * Goes by the number that the layout gave the page, not by the index that `getPageElement`
   * takes; for an unknown number nothing happens.
   */
  scrollToPage(pageNumber: number): void {
    const page = this.pages.find(({ number }) => number === pageNumber);
    page?.element.scrollIntoView({ behavior: "smooth", block: "start" });
  }
}
