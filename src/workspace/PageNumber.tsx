/*
 * Works out a page number from the scroll position, at first and again at each scroll event.
 */
import { useEffect, useState } from "react";

interface PageNumberProps {
  /** Scrolls through all pages. */
  scroller: HTMLElement | null;
  pageCount: number;
}

/** Says which page is in the middle of the view. */
export function PageNumber({ scroller, pageCount }: PageNumberProps) {
  const [number, setNumber] = useState(1);
  useEffect(() => {
    if (!scroller) return;
    const update = () => {
      const { scrollTop, clientHeight, scrollHeight } = scroller;
      // Takes pages as equally high: ten in 10000 px, scrolled 2000 with 1000 in view, give 2.5,
      // so page 3.
      setNumber(Math.ceil(((scrollTop + clientHeight / 2) / scrollHeight) * pageCount));
    };
    update();
    scroller.addEventListener("scroll", update, { passive: true });
    return () => scroller.removeEventListener("scroll", update);
  }, [scroller, pageCount]);
  // After `pageCount` shrinks, the old number is still there until the effect runs, hence the cap.
  return (
    <span className="page-number">
      Page {Math.min(number, pageCount)} of {pageCount}
    </span>
  );
}
