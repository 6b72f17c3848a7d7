import type { Transaction } from "prosemirror-state";
import { pixelsToEmu } from "../../../model/units";
import { type ImagePosition, imageAttrs } from "../../schema/base/nodeAttrs";
import { besideNote } from "../../schema/marks/noteNumbers";
import { BESIDE_TEXT_PX } from "../../schema/nodes/distancesFromText";
import { setNodeAttrs } from "../../schema/tables/tableCommand";
import { getPageScale } from "../geometry/coordinates";
import { findNearestPage } from "../geometry/findNearestPage";
import { findElementAt } from "../geometry/paintedRuns";
import type { PagedView } from "../pipeline/PagedView";
import { getPositionFromMouse } from "./getPositionFromMouse";

/** Puts the picture at `pos` where it was let go in the window, and keeps it selected. */
export function handleImageDragMove(paged: PagedView, pos: number, x: number, y: number): void {
  const { editing, state, pagesContainer } = paged;
  const image = state?.doc.nodeAt(pos);
  if (!editing || !state || !pagesContainer || image?.type.name !== "image") return;
  const { displayMode, wrapType, distLeft, distRight } = imageAttrs(image);
  const isFloating = displayMode === "float" || /^(square|tight|through)$/.test(wrapType);
  const page = pagesContainer.children[findNearestPage(pagesContainer, y)];
  // A floating picture stands on the page of its paragraph: on another page it needs another one.
  const isStaying = isFloating && page && findElementAt(page, pos);
  const target = isStaying ? pos : getPositionFromMouse(paged, x, y);
  // One that parts the text stands above its paragraph.
  const isOnTop = wrapType === "topAndBottom" && target !== null;
  const newPlace = isOnTop ? state.doc.resolve(target).start() : target;

  const { tr } = state;
  const newPos = moveInlineNode(tr, pos, newPlace ?? pos);
  if (isFloating && page) {
    const position = getPlaceOnPage(page, x, y, getPageScale(pagesContainer));
    // It floats to no side any more: text may stand on both.
    setNodeAttrs(tr, newPos, {
      ...{ position, cssFloat: "none", wrapText: "bothSides" },
      ...{ distLeft: distLeft ?? BESIDE_TEXT_PX, distRight: distRight ?? BESIDE_TEXT_PX },
    });
  }
  if (tr.docChanged) editing.dispatch(tr);
  editing.setNodeSelection(newPos);
}

/** The point becomes the picture's corner. */
function getPlaceOnPage(page: Element, x: number, y: number, scale: number): ImagePosition {
  const content = page.querySelector(".layout-page-content") ?? page;
  const { left, top } = content.getBoundingClientRect();
  return {
    horizontal: { relativeTo: "margin", posOffset: pixelsToEmu((x - left) / scale) },
    vertical: { relativeTo: "margin", posOffset: pixelsToEmu((y - top) / scale) },
  };
}

/** Gives back where the node stands then: where it was, when it cannot stand at `target`. */
export function moveInlineNode(tr: Transaction, pos: number, target: number): number {
  const node = tr.doc.nodeAt(pos);
  const canStandThere = tr.doc.resolve(target).parent.inlineContent;
  if (!node || !canStandThere || target === pos || target === pos + node.nodeSize) return pos;
  tr.delete(pos, pos + node.nodeSize);
  const newPos = besideNote(tr.doc.resolve(tr.mapping.map(target)), "forward");
  tr.insert(newPos, node);
  return newPos;
}
