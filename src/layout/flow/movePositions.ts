/** What has a place in the editing document, such as a block or a picture that stands apart. */
interface ShownPiece {
  id?: string;
  pmStart?: number;
}

const shownPieces = new WeakMap<Element, ShownPiece>();

/** Says what a part of a page shows. Its positions and ids are then those that the piece has now. */
export function showPiece(element: Element, piece: ShownPiece): void {
  shownPieces.set(element, piece);
  new PaintedPiece(element, piece).follow();
}

/** Lets the positions and ids on a painted page follow what it shows. */
export function movePositions(parent: Element): void {
  for (const piece of listPieces(parent)) piece.follow();
}

export const listPieces = (parent: Element): PaintedPiece[] =>
  [...parent.children].flatMap((element) => {
    const piece = shownPieces.get(element);
    return piece ? new PaintedPiece(element, piece) : listPieces(element);
  });

/**
 * A piece in its element. It moves with every letter that is typed before it: as long as nothing is
 * painted there anew, the positions written in the element are read only once.
 */
export class PaintedPiece {
  private start: number;
  private positions: readonly Position[] | undefined;

  constructor(
    private readonly element: Element,
    private readonly piece: ShownPiece,
  ) {
    this.start = Number(element.getAttribute("data-pm-start"));
  }

  follow(): void {
    const { element, start, piece } = this;
    const { id, pmStart = start } = piece;
    if (pmStart !== start) {
      this.positions ??= [...readPositions(element), ...readInnerPositions(element)];
      move(this.positions, pmStart - start);
      this.start = pmStart;
    }
    const shownId = element.getAttribute("data-block-id");
    if (id !== undefined && shownId !== null && shownId !== id) rename(element, id);
  }
}

/** Lets the text in an element, which has no position itself, begin at `pmStart`. */
export function moveText(element: Element, pmStart: number | undefined): void {
  const shownStart = element.querySelector("[data-pm-start]")?.getAttribute("data-pm-start");
  const distance = shownStart && pmStart !== undefined ? pmStart - Number(shownStart) : 0;
  if (distance !== 0) move(readInnerPositions(element), distance);
}

/** As it is written in an attribute. */
interface Position {
  readonly element: Element;
  readonly name: string;
  value: number;
}

const POSITION_ATTRIBUTES = ["data-pm-start", "data-pm-end", "data-table-pm-start"];
const POSITIONED = POSITION_ATTRIBUTES.map((name) => `[${name}]`).join();

const readInnerPositions = (element: Element): Position[] =>
  [...element.querySelectorAll(POSITIONED)].flatMap(readPositions);

const readPositions = (element: Element): Position[] =>
  POSITION_ATTRIBUTES.filter((name) => element.hasAttribute(name)).map((name) => ({
    element,
    name,
    value: Number(element.getAttribute(name)),
  }));

function move(positions: readonly Position[], distance: number): void {
  for (const position of positions) {
    position.value += distance;
    position.element.setAttribute(position.name, String(position.value));
  }
}

function rename(fragment: Element, blockId: string): void {
  fragment.setAttribute("data-block-id", blockId);
  for (const handle of fragment.querySelectorAll("[data-table-block-id]")) {
    handle.setAttribute("data-table-block-id", blockId);
  }
}
