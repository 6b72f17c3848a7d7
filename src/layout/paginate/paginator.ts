import type {
  LayoutPage,
  PageColumns,
  PageFragment,
  PageMargins,
  PageSize,
} from "./documentLayout";

export interface PageSetup {
  pageSize: PageSize;
  margins: PageMargins;
}

export interface PaginatorOptions extends PageSetup {
  columns?: PageColumns;
  onNewPage?: (state: PaginatorState) => void;
}

/** How far a page is filled. All its columns reach from `topMargin` to `contentBottom`. */
export interface PaginatorState {
  page: LayoutPage;
  cursorY: number;
  columnIndex: number;
  topMargin: number;
  contentBottom: number;
  /** The space that the last block of the column wants below it. */
  trailingSpacing: number;
  /** Text that goes on here leaves the space above it behind; text that a break has put here keeps it. */
  startsAfterBreak: boolean;
}

export interface Paginator {
  readonly pages: LayoutPage[];
  /** The last one is the page being filled. */
  readonly states: PaginatorState[];
  /** The size and margins that the next page gets. */
  readonly setup: PageSetup;
  readonly columnWidth: number;
  /** Opens the first page when there is none yet, as everything does that needs a page. */
  getCurrentState(): PaginatorState;
  getAvailableHeight(): number;
  isAtTop(): boolean;
  /** What becomes of the space that a block wants above it, if it is placed at the cursor. */
  getSpaceAbove(spaceBefore: number): number;
  fits(height: number): boolean;
  /** Moves on to the next column, or from the last one to a new page. */
  advance(): PaginatorState;
  /**
   * Moves on to the next column or page with room for `height`. What is taller than a whole column
   * goes to the top of one and runs past its foot.
   */
  ensureFits(height: number): PaginatorState;
  /** Places the fragment at the cursor and gives it its `x` and `y`. */
  addFragment(
    fragment: PageFragment,
    height: number,
    spaceBefore?: number,
    spaceAfter?: number,
  ): { state: PaginatorState; x: number; y: number };
  /** Takes room for notes from the foot of the page. */
  reserveNotes(height: number): void;
  /** From here on text and pages have another size and margins; a page that is begun stays. */
  startSection(setup: PageSetup): void;
  forcePageBreak(): PaginatorState;
  forceColumnBreak(): PaginatorState;
  getColumnX(columnIndex: number): number;
}

/** Pixels that the added heights of many lines can be wrong by. */
const ROUNDING_ERROR = 0.01;
const ONE_COLUMN: PageColumns = { count: 1, gap: 0 };

/** Fills pages from top to bottom, column by column. */
export function createPaginator(options: PaginatorOptions): Paginator {
  const { columns = ONE_COLUMN, onNewPage } = options;
  let setup: PageSetup = options;
  let columnWidth = 0;
  startSection(options);
  const pages: LayoutPage[] = [];
  const states: PaginatorState[] = [];

  function startSection(next: PageSetup): void {
    const { pageSize, margins } = next;
    if (pageSize.h - margins.bottom - margins.top <= 0) {
      throw new Error("Paginator: page size and margins yield no content area");
    }
    setup = next;
    columnWidth = calculateColumnWidth(pageSize.w, margins.left, margins.right, columns);
  }

  function openPage(startsAfterBreak: boolean): PaginatorState {
    const { pageSize, margins } = setup;
    const page: LayoutPage = {
      number: pages.length + 1,
      fragments: [],
      margins: { ...margins },
      size: { ...pageSize },
    };
    const state: PaginatorState = {
      page,
      cursorY: margins.top,
      columnIndex: 0,
      topMargin: margins.top,
      contentBottom: pageSize.h - margins.bottom,
      trailingSpacing: 0,
      startsAfterBreak,
    };
    pages.push(page);
    states.push(state);
    onNewPage?.(state);
    return state;
  }

  const getCurrentState = () => states.at(-1) ?? openPage(true);

  function getAvailableHeight(): number {
    const state = getCurrentState();
    return state.contentBottom - state.cursorY + ROUNDING_ERROR;
  }

  function isAtTop(): boolean {
    const { cursorY, topMargin } = getCurrentState();
    return cursorY === topMargin;
  }

  function getSpaceAbove(spaceBefore: number): number {
    const { startsAfterBreak, trailingSpacing } = getCurrentState();
    if (isAtTop()) return startsAfterBreak ? spaceBefore : 0;
    // Two neighbours share the larger of their spaces.
    return Math.max(spaceBefore, trailingSpacing);
  }

  function moveOn(startsAfterBreak: boolean): PaginatorState {
    const state = getCurrentState();
    if (state.columnIndex >= columns.count - 1) return openPage(startsAfterBreak);
    state.columnIndex += 1;
    state.cursorY = state.topMargin;
    state.trailingSpacing = 0;
    state.startsAfterBreak = startsAfterBreak;
    return state;
  }
  const advance = () => moveOn(false);

  function ensureFits(wanted: number): PaginatorState {
    const height = Number.isFinite(wanted) && wanted > 0 ? wanted : 0;
    const { contentBottom, topMargin } = getCurrentState();
    if (height > contentBottom - topMargin) return isAtTop() ? getCurrentState() : advance();
    while (getAvailableHeight() < height) advance();
    return getCurrentState();
  }

  const getColumnX = (columnIndex: number) =>
    setup.margins.left + columnIndex * (columnWidth + columns.gap);

  return {
    pages,
    states,
    get setup() {
      return setup;
    },
    get columnWidth() {
      return columnWidth;
    },
    getCurrentState,
    getAvailableHeight,
    isAtTop,
    getSpaceAbove,
    fits: (height) => getAvailableHeight() >= height,
    advance,
    ensureFits,
    addFragment(fragment, height, spaceBefore = 0, spaceAfter = 0) {
      const state = ensureFits(getSpaceAbove(spaceBefore) + height);
      fragment.x = getColumnX(state.columnIndex);
      fragment.y = state.cursorY + getSpaceAbove(spaceBefore);
      state.page.fragments.push(fragment);
      state.cursorY = fragment.y + height;
      state.trailingSpacing = spaceAfter;
      return { state, x: fragment.x, y: fragment.y };
    },
    reserveNotes(height) {
      const state = getCurrentState();
      state.contentBottom -= height;
      state.page.footnoteReservedHeight = (state.page.footnoteReservedHeight ?? 0) + height;
    },
    startSection,
    forcePageBreak: () => openPage(true),
    forceColumnBreak: () => moveOn(true),
    getColumnX,
  };
}

export function calculateColumnWidth(
  pageWidth: number,
  leftMargin: number,
  rightMargin: number,
  columns: PageColumns,
): number {
  return (pageWidth - leftMargin - rightMargin - (columns.count - 1) * columns.gap) / columns.count;
}
