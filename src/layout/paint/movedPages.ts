import { listPieces, type PaintedPiece } from "../flow/movePositions";

/** By then a letter is on the screen, which would wait for a requested frame. */
const MOVING_DELAY_MS = 20;

/** By then the author pauses. */
const PAINTING_DELAY_MS = 200;

const movedPages = new Set<Element>();
/** Each with the way to paint it. */
const stalePages = new Map<Element, () => void>();
let nextPainting = 0;
const knownPieces = new WeakMap<Element, readonly PaintedPiece[]>();

/**
 * To be called when a page looks as before, and only the positions of its text are others: a letter
 * changes hundreds of them. They are written just after it, or when they are read before.
 */
export function movePage(page: Element): void {
  if (movedPages.size === 0) setTimeout(updateMovedPages, MOVING_DELAY_MS);
  movedPages.add(page);
}

/**
 * To be called when a page looks otherwise, but takes so long to paint that the next letter would wait. It is
 * painted in a pause, or when something is looked for on it before.
 */
export function paintLater(page: Element, paint: () => void): void {
  stalePages.set(page, paint);
  clearTimeout(nextPainting);
  nextPainting = window.setTimeout(paintNext, PAINTING_DELAY_MS);
}

function paintNext(): void {
  const [paint] = stalePages.values();
  if (!paint) return;
  paint();
  nextPainting = window.setTimeout(paintNext);
}

/** To be called when a page is painted anew, which brings its positions up to date. */
export function forgetMoves(page: Element): void {
  stalePages.delete(page);
  movedPages.delete(page);
  knownPieces.delete(page);
}

/** To be called before positions are looked for on all pages. */
export function updatePositions(): void {
  for (const paint of [...stalePages.values()]) paint();
  updateMovedPages();
}

function updateMovedPages(): void {
  for (const page of movedPages) updatePage(page);
}

/** To be called before the position of an element is read. */
export function updatePositionOf(element: Element): void {
  if (movedPages.size + stalePages.size === 0) return;
  const page = element.closest("[data-page-number]");
  if (!page) return;
  stalePages.get(page)?.();
  if (movedPages.has(page)) updatePage(page);
}

function updatePage(page: Element): void {
  const pieces = knownPieces.get(page) ?? listPieces(page);
  knownPieces.set(page, pieces);
  for (const piece of pieces) piece.follow();
  movedPages.delete(page);
}
