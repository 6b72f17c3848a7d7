/** What has a place in the editing document, such as a block or a picture that stands apart. */
interface Piece {
  id?: string;
  pmStart?: number;
}

const shownPieces = new WeakMap<Element, Piece>();

/** Says what a part of a page shows. Its positions and ids are then those that the piece has now. */
export function showPiece(element: Element, piece: Piece): void {
  shownPieces.set(element, piece);
  followPiece(element, piece);
}

/**
 * Lets the positions and ids on a painted page follow what it shows, which moves with every letter
 * that is typed before it.
 */
export function movePositions(parent: Element): void {
  for (const element of parent.children) {
    const piece = shownPieces.get(element);
    if (piece) followPiece(element, piece);
    else movePositions(element);
  }
}

const POSITION_ATTRIBUTES = ["data-pm-start", "data-pm-end", "data-table-pm-start"];
const POSITIONED = POSITION_ATTRIBUTES.map((name) => `[${name}]`).join();

function followPiece(element: Element, { id, pmStart }: Piece): void {
  const shownStart = Number(element.getAttribute("data-pm-start"));
  const distance = (pmStart ?? shownStart) - shownStart;
  if (distance !== 0) move(element, distance);
  moveContent(element, distance);
  const shownId = element.getAttribute("data-block-id");
  if (id !== undefined && shownId !== null && shownId !== id) rename(element, id);
}

/** Lets the text in an element, which has no position itself, begin at `pmStart`. */
export function moveText(element: Element, pmStart: number | undefined): void {
  const shownStart = element.querySelector("[data-pm-start]")?.getAttribute("data-pm-start");
  if (shownStart && pmStart !== undefined) moveContent(element, pmStart - Number(shownStart));
}

function moveContent(element: Element, distance: number): void {
  if (distance === 0) return;
  for (const inner of element.querySelectorAll(POSITIONED)) move(inner, distance);
}

function move(element: Element, distance: number): void {
  for (const name of POSITION_ATTRIBUTES) {
    const position = element.getAttribute(name);
    if (position !== null) element.setAttribute(name, String(Number(position) + distance));
  }
}

function rename(fragment: Element, blockId: string): void {
  fragment.setAttribute("data-block-id", blockId);
  for (const handle of fragment.querySelectorAll("[data-table-block-id]")) {
    handle.setAttribute("data-table-block-id", blockId);
  }
}
