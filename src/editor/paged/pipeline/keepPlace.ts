import { getPageScale } from "../geometry/coordinates";
import type { PagedView } from "./PagedView";

/**
 * Keeps the line at the top of the window there while the pages grow or shrink to a new zoom. Gives
 * back the function that ends it.
 */
export function keepPlace({ pagesContainer, props }: PagedView): () => void {
  const scroller = props.editorScrollContainerRef?.current;
  if (!pagesContainer || !scroller) return () => {};
  const measureTop = () =>
    pagesContainer.getBoundingClientRect().top - scroller.getBoundingClientRect().top;
  const top = measureTop() / getPageScale(pagesContainer);
  const follow = () => {
    scroller.scrollTop += measureTop() - top * getPageScale(pagesContainer);
    const isMoving = pagesContainer.parentElement?.getAnimations().length;
    if (isMoving) frame = requestAnimationFrame(follow);
  };
  // The beginning of the book stays in view by itself.
  let frame = top < 0 ? requestAnimationFrame(follow) : 0;
  return () => cancelAnimationFrame(frame);
}
