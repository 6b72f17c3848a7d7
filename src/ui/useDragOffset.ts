/*
 * Turns a press and the mouse moves after it into an offset held in state, which the caller
 * applies to what is dragged.
 */
import { type MouseEvent as ReactMouseEvent, useEffect, useRef, useState } from "react";

/** How far something was dragged from its starting place, to which it returns when shown anew. */
export function useDragOffset() {
  const [offset, setOffset] = useState({ x: 0, y: 0 });
  const drag = useRef<AbortController>(undefined);
  useEffect(() => () => drag.current?.abort(), []);

  const startDrag = (event: ReactMouseEvent) => {
    if (event.button !== 0 || !(event.target instanceof Element)) return;
    if (event.target.closest("button, input")) return;
    event.preventDefault();
    // Offset minus pointer, so adding a later pointer position gives the new offset: offset 10,
    // pressed at 100, is -90; at 130 it becomes 40.
    const start = { x: offset.x - event.clientX, y: offset.y - event.clientY };
    drag.current?.abort();
    drag.current = new AbortController();
    const { signal } = drag.current;
    const handleMove = ({ clientX, clientY }: MouseEvent) =>
      setOffset({ x: start.x + clientX, y: start.y + clientY });
    // On the window, so the drag goes on when the pointer leaves the element.
    window.addEventListener("mousemove", handleMove, { signal });
    window.addEventListener("mouseup", () => drag.current?.abort(), { signal });
  };
  return { offset, setOffset, startDrag };
}
