import { sum } from "../../model/sum";
import { nodeIndexFromBlockId } from "../flow/blockIds";
import type { LayoutPage } from "../paginate/documentLayout";
import { movePage, paintLater } from "./movedPages";
import { computeOptionsHash } from "./optionsHash";
import { findPagesNear, NEAR_VIEW_PX, PageObserver } from "./PageObserver";
import {
  applyPageStyles,
  buildPageRenderArgs,
  createPage,
  describeNotes,
  renderPageParts,
} from "./pagePainting";
import {
  createPageShells,
  depopulatePageShell,
  type PageShellData,
  populatePageShell,
  repopulatePageContent,
} from "./pageShells";
import { type RenderPagesOptions, setAttributes } from "./paintedPage";
import { isSameSource, type PagePart, paintParts } from "./paintParts";

/** From this number of pages on, only those near the view are painted. */
const VIRTUALIZATION_THRESHOLD = 8;
/** Pages painted on either side of one that comes near the view. */
const VIRTUALIZATION_BUFFER = 2;
/** Pages painted at once, before the browser has told which ones are near. */
const FIRST_PAGES = VIRTUALIZATION_BUFFER + 3;
/** A painted page is kept while one of so many neighbours is within so many window heights. */
const KEPT_NEIGHBOURS = 3;
const KEPT_WINDOW_HEIGHTS = 3;
const DEFAULT_PAGE_GAP_PX = 24;
/** After so long, pages with very many pieces of text wait for a pause. */
const PAINTING_MS = 10;
const MANY_RUNS = 1500;

/** What the container of a long document knows of its pages; others may read it. */
export interface PageRenderState {
  /** In page order. */
  pageStates: { element: HTMLElement }[];
  totalPages: number;
  optionsHash: string;
  pageDataMap: Map<Element, PageShellData>;
  currentOptions: RenderPagesOptions;
  /** The indices of pages that stay painted wherever the view is. */
  pinnedPages: ReadonlySet<number>;
  /** The same, by whom they are needed. */
  pins: Map<string, readonly number[]>;
}

export interface PagesContainer extends HTMLElement {
  __pageRenderState?: PageRenderState;
  __pageObserver?: PageObserver;
}

/**
 * Shows the pages in the container. Of a long document only the pages near the view are painted;
 * the others are empty shells, filled as the author scrolls. After a change only those pages are
 * painted again that look different, and the positions on the others follow their blocks.
 */
export function renderPages(
  pages: readonly LayoutPage[],
  container: PagesContainer,
  options: RenderPagesOptions = {},
): void {
  const state = container.__pageRenderState;
  if (pages.length < VIRTUALIZATION_THRESHOLD) {
    renderWholeDocument(pages, container, options);
  } else if (state && state.optionsHash === computeOptionsHash(options)) {
    updateShells(pages, container, state, options);
  } else {
    renderShells(pages, container, options);
  }
}

function renderWholeDocument(
  pages: readonly LayoutPage[],
  container: PagesContainer,
  options: RenderPagesOptions,
): void {
  if (container.__pageRenderState) container.replaceChildren();
  dropRenderState(container);
  applyContainerStyles(container, options.pageGap);
  paintParts(
    container,
    pages.map((page) => createPagePart(page, pages.length, options)),
  );
}

function createPagePart(
  page: LayoutPage,
  totalPages: number,
  options: RenderPagesOptions,
): PagePart {
  const { context, pageOptions } = buildPageRenderArgs(page, totalPages, options);
  const { pageBackground, showBorders, showShadow, pageBorders, theme, pageClassName } = options;
  const looks = [pageBackground, showBorders, showShadow, pageBorders, theme, pageClassName];
  return {
    source: [page.number, page.size.w, page.size.h, ...looks],
    paint: () => createPage(page, options),
    update: (element) => renderPageParts(element, page, context, pageOptions),
  };
}

function dropRenderState(container: PagesContainer): void {
  container.__pageObserver?.disconnect();
  delete container.__pageObserver;
  delete container.__pageRenderState;
}

export function applyContainerStyles(
  container: HTMLElement,
  pageGap: number = DEFAULT_PAGE_GAP_PX,
): void {
  Object.assign(container.style, {
    display: "flex",
    flexDirection: "column",
    alignItems: "center",
    gap: `${pageGap}px`,
    padding: `${pageGap}px`,
    backgroundColor: "var(--doc-bg, #f8f9fa)",
  });
}

function renderShells(
  pages: readonly LayoutPage[],
  container: PagesContainer,
  options: RenderPagesOptions,
): void {
  const stateBefore = container.__pageRenderState;
  const dataBefore = stateBefore?.pageDataMap.values() ?? [];
  const paintedBefore = [...dataBefore].filter((data) => data.rendered).map((data) => data.index);
  dropRenderState(container);
  applyContainerStyles(container, options.pageGap);
  if (stateBefore) container.replaceChildren();

  const state: PageRenderState = {
    pageStates: [],
    totalPages: pages.length,
    optionsHash: computeOptionsHash(options),
    pageDataMap: new Map(),
    currentOptions: options,
    pinnedPages: new Set(),
    pins: new Map(),
  };
  container.__pageRenderState = state;
  container.__pageObserver = new PageObserver(container, () => paintNearPages(container));
  keepPages(pages, container, state, options);
  const keptPages = state.pageStates.length;
  appendShells(pages, container, state, options);
  // The pages that were in view stay in view.
  paintShells(state, [...listIndices(0, Math.max(FIRST_PAGES, keptPages)), ...paintedBefore]);
}

/** The pages of a short text, all of them painted, become the first shells of a long one. */
function keepPages(
  pages: readonly LayoutPage[],
  container: PagesContainer,
  { pageStates, pageDataMap }: PageRenderState,
  options: RenderPagesOptions,
): void {
  for (const page of pages.slice(0, container.childElementCount)) {
    const index = pageStates.length;
    const element = container.children[index] as HTMLElement;
    applyPageStyles(element, page.size.w, page.size.h, options);
    setAttributes(element, { "data-page-index": index });
    pageStates.push({ element });
    pageDataMap.set(element, { page, index, rendered: false });
  }
}

/** For the pages that have none yet. */
function appendShells(
  pages: readonly LayoutPage[],
  container: PagesContainer,
  { pageStates, pageDataMap }: PageRenderState,
  options: RenderPagesOptions,
): void {
  const shells = createPageShells(pages, pageStates.length, options);
  for (const [element, data] of shells) {
    pageStates.push({ element });
    pageDataMap.set(element, data);
  }
  container.append(...shells.keys());
  const [firstShell] = shells.keys();
  if (firstShell) container.__pageObserver?.add(firstShell);
}

function updateShells(
  pages: readonly LayoutPage[],
  container: PagesContainer,
  state: PageRenderState,
  options: RenderPagesOptions,
): void {
  const { pageStates, pageDataMap } = state;
  const before = state.currentOptions;
  // Page counts and the numbers of pages and notes can be shown on any page.
  const isAllStale =
    state.totalPages !== pages.length || describeNumbers(before) !== describeNumbers(options);
  state.totalPages = pages.length;
  state.currentOptions = options;

  for (const { element } of pageStates.splice(pages.length)) {
    pageDataMap.delete(element);
    element.remove();
  }
  const start = performance.now();
  for (const [index, { element }] of pageStates.entries()) {
    const data = pageDataMap.get(element);
    const page = pages[index];
    if (!data || !page || (page === data.page && !data.rendered)) continue;
    const pageBefore = data.page;
    data.page = page;
    const { w, h } = page.size;
    if (w !== pageBefore.size.w || h !== pageBefore.size.h) applyPageStyles(element, w, h, options);
    if (!data.rendered) continue;
    const isSame =
      !isAllStale &&
      page === pageBefore &&
      !holdsChange(page, options) &&
      isSameSource(describeNotesOf(page, options), describeNotesOf(page, before));
    if (isSame) {
      movePage(element);
      continue;
    }
    const paint = () =>
      repopulatePageContent(element, pageDataMap, state.totalPages, state.currentOptions);
    // Text that is written on one page can move that of all others.
    if (canWait(page, options, start)) paintLater(element, paint);
    else paint();
  }
  appendShells(pages, container, state, options);
}

/** Whether a page is better painted in a pause, when others have been painted since `start`. */
const canWait = (page: LayoutPage, options: RenderPagesOptions, start: number) =>
  performance.now() - start > PAINTING_MS && countRuns(page, options) > MANY_RUNS;

/** The pieces of text on a page, each of which is an element. */
function countRuns({ fragments }: LayoutPage, { blockLookup }: RenderPagesOptions): number {
  const counts = fragments.map((fragment) => {
    const measure = blockLookup?.get(fragment.blockId)?.measure;
    if (fragment.kind !== "paragraph" || measure?.kind !== "paragraph") return 0;
    const [first, last] = [measure.lines[fragment.fromLine], measure.lines[fragment.toLine - 1]];
    return first && last ? last.toRun - first.fromRun : 0;
  });
  return sum(counts);
}

const describeNumbers = ({ footnoteNumbers = new Map(), numberedPages }: RenderPagesOptions) =>
  JSON.stringify([numberedPages, ...footnoteNumbers]);

const describeNotesOf = (page: LayoutPage, { footnotesByPage }: RenderPagesOptions) =>
  describeNotes(footnotesByPage?.get(page.number));

const holdsChange = (page: LayoutPage, { changedBlockIndices }: RenderPagesOptions) =>
  page.fragments.some(({ blockId }) => changedBlockIndices?.has(nodeIndexFromBlockId(blockId)));

function paintShells(state: PageRenderState, indices: readonly number[]): void {
  const start = performance.now();
  for (const index of indices) {
    const element = state.pageStates[index]?.element;
    const data = element && state.pageDataMap.get(element);
    if (!data || data.rendered) continue;
    const paint = () => paintShell(state, index);
    if (canWait(data.page, state.currentOptions, start)) paintLater(element, paint);
    else paint();
  }
}

function paintShell(
  { pageStates, pageDataMap, ...state }: PageRenderState,
  index: number,
): boolean {
  const element = pageStates[index]?.element;
  if (!element) return false;
  populatePageShell(element, pageDataMap, state.totalPages, state.currentOptions);
  return true;
}

/** Paints the pages that have come near the view, and empties those that are far from it now. */
function paintNearPages(container: PagesContainer): void {
  const state = container.__pageRenderState;
  if (!state || container.offsetHeight === 0) return;
  const { pageStates, pageDataMap, pinnedPages } = state;
  // All boxes are read before anything is painted: afterwards each would cost a new layout.
  const inView = findPagesNear(pageStates, 0);
  const near = findPagesNear(pageStates, NEAR_VIEW_PX);
  const kept = findPagesNear(pageStates, KEPT_WINDOW_HEIGHTS * innerHeight);
  const watched = pageStates.slice(Math.max(0, near.first - 1), near.end + 1);
  container.__pageObserver?.watch(watched.map(({ element }) => element));
  if (near.first === near.end) return;

  const from = near.first - VIRTUALIZATION_BUFFER;
  const to = near.end + VIRTUALIZATION_BUFFER;
  // Those in view come first.
  paintShells(state, [...listIndices(inView.first, inView.end), ...listIndices(from, to)]);
  const firstKept = kept.first - KEPT_NEIGHBOURS;
  const lastKept = kept.end - 1 + KEPT_NEIGHBOURS;
  for (const [index, { element }] of pageStates.entries()) {
    const isKept = (firstKept <= index && index <= lastKept) || pinnedPages.has(index);
    if (!isKept) depopulatePageShell(element, pageDataMap);
  }
}

const listIndices = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => from + index);

/** Keeps these pages painted wherever the view is, until the same `owner` names other ones. */
export function setPinnedPages(
  container: PagesContainer,
  pageIndices: readonly number[],
  owner = "pictures",
): void {
  const state = container.__pageRenderState;
  if (!state) return;
  state.pins.set(owner, pageIndices);
  state.pinnedPages = new Set([...state.pins.values()].flat());
  for (const index of pageIndices) paintShell(state, index);
  paintNearPages(container); // and empties those that were held before
}

/** Paints a page that may be far from the view. False when there is no such page shell. */
export function ensurePageRendered(container: PagesContainer, pageIndex: number): boolean {
  const state = container.__pageRenderState;
  return state !== undefined && paintShell(state, pageIndex);
}
