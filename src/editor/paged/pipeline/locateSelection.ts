import { NodeSelection, type Selection } from "prosemirror-state";
import {
  type CaretPosition,
  createRuler,
  getPageIndex,
  type SelectionRect,
} from "../geometry/coordinates";
import { getCaretFromDom } from "../geometry/findCaretRun";
import { buildImageSelectionInfo } from "../geometry/imageSelection";
import { getCaretPosition, selectionToRects } from "../geometry/layoutGeometry";
import {
  findElementAt,
  findSpansInRange,
  getSelectedBox,
  listSpans,
} from "../geometry/paintedRuns";
import type { PagedView, PageOverlays } from "./PagedView";

type LocatedSelection = Pick<
  PageOverlays,
  "caretPosition" | "selectionRects" | "selectedImageInfo"
>;

/** Where the caret, the selected text or the selected picture is on the pages. Only reads. */
export function locateSelection(
  paged: PagedView,
  pagesContainer: HTMLElement,
  selection: Selection,
): LocatedSelection {
  const nothing = { caretPosition: null, selectionRects: [], selectedImageInfo: null };
  const { from, empty } = selection;
  if (paged.props.readOnly) return nothing;
  if (selection instanceof NodeSelection && selection.node.type.name === "image") {
    const element = findElementAt(pagesContainer, from);
    const image = element && buildImageSelectionInfo(element, from, pagesContainer);
    return { ...nothing, selectedImageInfo: image };
  }
  return empty
    ? { ...nothing, caretPosition: findCaret(paged, pagesContainer, from) }
    : { ...nothing, selectionRects: findRects(paged, pagesContainer, selection) };
}

function findCaret(
  { pipeline, caretPlace }: PagedView,
  pagesContainer: HTMLElement,
  pos: number,
): CaretPosition | null {
  const painted = getCaretFromDom(pagesContainer, pos, caretPlace.isAtLineStart);
  if (painted) return painted;
  const laidOut = getCaretPosition(pipeline, pos);
  return laidOut && placeOnPages(laidOut, pagesContainer);
}

function findRects(
  { pipeline }: PagedView,
  pagesContainer: HTMLElement,
  { from, to, ranges }: Selection,
): SelectionRect[] {
  const measure = createRuler(pagesContainer);
  const spans = listSpans(pagesContainer);
  // Selected cells are several ranges, with others between them.
  const rects = ranges.flatMap(({ $from, $to }) =>
    findSpansInRange(spans, $from.pos, $to.pos).map((span) => ({
      ...measure(getSelectedBox(span, $from.pos, $to.pos)),
      pageIndex: getPageIndex(span.element),
    })),
  );
  if (rects.length > 0) return joinNeighbours(rects);
  // Before its pages are painted, a selected book would have a rectangle for each of its lines.
  const isPainted = (index: number) => pagesContainer.children[index]?.hasChildNodes() ?? false;
  return selectionToRects(pipeline, from, to, isPainted).map((rect) =>
    placeOnPages(rect, pagesContainer),
  );
}

/** Pieces of text side by side are drawn as one: a page can have thousands. */
function joinNeighbours(rects: readonly SelectionRect[]): SelectionRect[] {
  const joined: SelectionRect[] = [];
  for (const rect of rects) {
    const last = joined.at(-1);
    const isBeside =
      last &&
      isClose(last.y, rect.y) &&
      isClose(last.height, rect.height) &&
      isClose(last.x + last.width, rect.x);
    if (isBeside) last.width = rect.x + rect.width - last.x;
    else joined.push({ ...rect });
  }
  return joined;
}

const isClose = (a: number, b: number) => Math.abs(a - b) < 0.5;

/** The layout measures from the first page's corner, the overlays from that of the page column. */
function placeOnPages<Place extends CaretPosition>(
  place: Place,
  pagesContainer: HTMLElement,
): Place {
  const firstPage = pagesContainer.firstElementChild ?? pagesContainer;
  const { x, y } = createRuler(pagesContainer)(firstPage.getBoundingClientRect());
  return { ...place, x: place.x + x, y: place.y + y };
}
