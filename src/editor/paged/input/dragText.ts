import type { PagedView } from "../pipeline/PagedView";
import { findScrollContainer, getVisibleRange } from "../pipeline/revealLine";
import { followMouse } from "./followMouse";
import { TextDrag } from "./TextDrag";

/** How near the edge of the view the pages begin to scroll, in pixels. */
const SCROLL_ZONE = 20;
/** The share of the way into that zone, or beyond it, that they scroll in a frame. */
const SCROLL_SPEED = 0.25;

/**
 * Selects text while the mouse is held, from the first move on or up to a press. At the edge of the view
 * the pages scroll along.
 */
export function dragText(
  paged: PagedView,
  pagesContainer: HTMLElement,
  anchor: number,
  press?: Pick<MouseEvent, "clientX" | "clientY" | "target">,
): void {
  const drag = new TextDrag(paged, anchor);
  const { editorScrollContainerRef } = paged.props;
  const scroller = editorScrollContainerRef?.current ?? findScrollContainer(pagesContainer);
  let last = press;

  const selectToMouse = () => {
    if (!last) return;
    const { top, bottom } = scroller ? getVisibleRange(scroller) : { top: 0, bottom: innerHeight };
    const y = Math.min(Math.max(last.clientY, top), bottom - 1);
    drag.selectTo(last.clientX, y, last.target);
  };
  const scroll = () => {
    frame = requestAnimationFrame(scroll);
    // A click that trembles at the edge selects nothing, and scrolls nothing.
    if (!scroller || !last || paged.state?.selection.empty) return;
    const { top, bottom } = getVisibleRange(scroller);
    const above = Math.max(top + SCROLL_ZONE - last.clientY, 0);
    const below = Math.max(last.clientY - bottom + SCROLL_ZONE, 0);
    if (above + below === 0) return;
    scroller.scrollTop += Math.ceil(below * SCROLL_SPEED) - Math.ceil(above * SCROLL_SPEED);
    selectToMouse();
  };
  let frame = requestAnimationFrame(scroll);
  selectToMouse();
  followMouse(
    (event) => {
      last = event;
      selectToMouse();
    },
    () => cancelAnimationFrame(frame),
  );
}
