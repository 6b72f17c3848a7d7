import { useLayoutEffect, useState } from "react";

/** Pixels from the parent's top left corner. */
interface OverlayPosition {
  top: number;
  left: number;
  width: number;
  /** How many pixels of the window a pixel of the target takes. */
  scale: number;
}

/** Where an element inside `parent` covers `target`; null until it is known. */
export function useOverlayPosition(target: HTMLElement, parent: Element): OverlayPosition | null {
  const [position, setPosition] = useState<OverlayPosition | null>(null);
  useLayoutEffect(() => {
    const follow = () => setPosition(getOverlayPosition(target, parent));
    follow();
    const listeners = new AbortController();
    const { signal } = listeners;
    window.addEventListener("resize", follow, { signal });
    // A scroll event does not bubble, but whatever scrolls, it comes by here on its way down.
    window.addEventListener("scroll", follow, { signal, capture: true });
    return () => listeners.abort();
  }, [target, parent]);
  return position;
}

function getOverlayPosition(target: HTMLElement, parent: Element): OverlayPosition {
  const { top, left, width } = target.getBoundingClientRect();
  const origin = parent.getBoundingClientRect();
  return {
    top: top - origin.top + parent.scrollTop,
    left: left - origin.left + parent.scrollLeft,
    width,
    scale: width / target.offsetWidth,
  };
}
