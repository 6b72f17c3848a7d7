/*
 * Keeps the measured width in state by looking at the page's elements on mount, at a fixed
 * interval and on window resize. Looks that find the same number change no state.
 */
import { useEffect, useState } from "react";

const LOOK_MS = 300;

/** Pixels that open panels take at the right of the editor. */
export function useRightPanelWidth(): number {
  const [width, setWidth] = useState(0);
  useEffect(() => {
    const look = () => setWidth(measureRightPanels());
    look();
    const timer = setInterval(look, LOOK_MS);
    window.addEventListener("resize", look);
    return () => {
      clearInterval(timer);
      window.removeEventListener("resize", look);
    };
  }, []);
  return width;
}

function measureRightPanels(): number {
  const strip = document.querySelector<HTMLElement>(".plugin-panels-right");
  // When every panel in the strip is collapsed the answer is 0, whatever width the strip itself
  // still has.
  return strip?.querySelector(".plugin-panel:not(.collapsed)") ? strip.offsetWidth : 0;
}
