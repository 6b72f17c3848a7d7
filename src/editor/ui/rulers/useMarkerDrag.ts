import { type MouseEvent as ReactMouseEvent, useEffect, useRef, useState } from "react";
import { followMouse } from "../../paged/input/followMouse";

/**
 * Follows the pointer from the press on a marker until the button is released. `onDrag` is called once
 * a frame at most: each call lays out the pages.
 */
export function useMarkerDrag<Marker extends string>(
  onDrag: (marker: Marker, pointer: MouseEvent) => void,
) {
  const [dragged, setDragged] = useState<Marker | null>(null);
  const latest = useRef(onDrag);
  useEffect(() => {
    latest.current = onDrag;
  });

  const startDrag = (marker: Marker, event: ReactMouseEvent) => {
    if (event.button !== 0) return;
    event.preventDefault();
    event.stopPropagation();
    setDragged(marker);
    let newest: MouseEvent | null = null;
    let frame = 0;
    const report = () => {
      frame = 0;
      if (newest) latest.current(marker, newest);
      newest = null;
    };
    const handleMove = (pointer: MouseEvent) => {
      newest = pointer;
      frame ||= requestAnimationFrame(report);
    };
    const handleRelease = () => {
      cancelAnimationFrame(frame);
      report();
      setDragged(null);
    };
    followMouse(handleMove, handleRelease);
  };
  return { dragged, startDrag };
}
