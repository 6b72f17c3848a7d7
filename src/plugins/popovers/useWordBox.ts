/*
 * Turns a range of the document into a box in window pixels and keeps it current. It measures when
 * the context or the range changes, and again at each scroll or resize until the effect is cleaned
 * up.
 */
import { useLayoutEffect, useState } from "react";
import { getPageScale } from "../../editor/paged/geometry/coordinates";
import type { RenderedDomContext } from "../../editor/paged/geometry/RenderedDomContext";
import type { TextRange } from "../overlays/text/textChange";
import type { WordBox } from "./placeCard";

/** Follows a word through the window. Null until it was painted for the first time. */
export function useWordBox(context: RenderedDomContext, { from, to }: TextRange): WordBox | null {
  const [box, setBox] = useState<WordBox | null>(null);
  // Depends on the two numbers, not on the range object, so an equal range made anew does not
  // subscribe again.
  useLayoutEffect(() => {
    // A word that is not painted just now keeps its last box, so its card stays open.
    const update = () => setBox((before) => findWordBox(context, { from, to }) ?? before);
    update();
    const listeners = new AbortController();
    const { signal } = listeners;
    // Scrolling does not bubble.
    addEventListener("scroll", update, { signal, capture: true, passive: true });
    addEventListener("resize", update, { signal });
    return () => listeners.abort();
  }, [context, from, to]);
  return box;
}

/** Null when the word is not painted. */
function findWordBox(context: RenderedDomContext, { from, to }: TextRange): WordBox | null {
  const { pagesContainer } = context;
  const lines = context.getRectsForRange(from, to);
  const [first, last] = [lines[0], lines.at(-1)];
  if (!first || !last) return null;
  const corner = pagesContainer.getBoundingClientRect();
  const scale = getPageScale(pagesContainer);
  // With the container's top at 100 and a scale of 0.5, a last line at y 40 that is 20 high ends
  // at 100 + 60 × 0.5 = 130.
  return {
    left: corner.left + first.x * scale,
    top: corner.top + first.y * scale,
    bottom: corner.top + (last.y + last.height) * scale,
  };
}
