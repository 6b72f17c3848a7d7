/*
 * Shows a small label beside a control once the pointer has stayed on it for a delay. `Tooltip`
 * clones its child with hover handlers, and a timer stores the child's rectangle in state, which
 * is what brings `Label` into the body. `Label` then measures itself and sets its position before
 * the browser paints. Leaving, pressing, empty content and unmounting all end in `hide`.
 */
import "./Tooltip.css";
import {
  cloneElement,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { createPortal } from "react-dom";
import { keepInside } from "./keepInside";

const GAP_PX = 8;

interface HoverProps {
  onMouseEnter?(event: MouseEvent): void;
  onMouseLeave?(event: MouseEvent): void;
}

interface TooltipProps {
  /** Nothing, for the time that there is nothing to say. */
  content: ReactNode;
  /** One element that hands these handlers on to what it renders. */
  children: ReactElement<HoverProps>;
  side?: "bottom" | "top";
  delayMs?: number;
}

/** Says what a control is called once the pointer has rested on it, and until it is pressed. */
export function Tooltip({ content, children, side = "bottom", delayMs = 400 }: TooltipProps) {
  const [anchor, setAnchor] = useState<DOMRect | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isSilent = !content;
  // Made once and kept in state, because `removeEventListener` finds only the very function that
  // was added, and a new one on each render would make the effect below hide the label each time.
  const [hide] = useState(() => () => {
    clearTimeout(timer.current);
    window.removeEventListener("pointerdown", hide, true);
    setAnchor(null);
  });
  useEffect(() => {
    if (isSilent) hide();
    return hide;
  }, [isSilent, hide]);

  const trigger = cloneElement(children, {
    onMouseEnter: (event) => {
      // Read now, since React clears `currentTarget` after the handler, long before the timer
      // runs.
      const element = event.currentTarget;
      hide();
      if (content) {
        // Listens in the capture phase, so that a press still counts when something further down
        // stops its propagation.
        window.addEventListener("pointerdown", hide, true);
        timer.current = setTimeout(() => setAnchor(element.getBoundingClientRect()), delayMs);
      }
      children.props.onMouseEnter?.(event);
    },
    onMouseLeave: (event) => {
      hide();
      children.props.onMouseLeave?.(event);
    },
  });
  return (
    <>
      {trigger}
      {anchor &&
        content &&
        createPortal(<Label anchor={anchor} side={side} content={content} />, document.body)}
    </>
  );
}

interface LabelProps {
  anchor: DOMRect;
  side: "bottom" | "top";
  content: ReactNode;
}

function Label({ anchor, side, content }: LabelProps) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!box.current) return;
    const { width, height } = box.current.getBoundingClientRect();
    const below = anchor.bottom + GAP_PX;
    const above = anchor.top - GAP_PX - height;
    // The preferred side is given up only where the label would leave the window. With a height of
    // 600, an anchor ending at 580 and a label 30 px high, 588 + 30 is over 600, so it goes above.
    const isBelow = side === "bottom" ? below + height <= window.innerHeight : above < 0;
    box.current.style.left = `${keepInside(anchor.left + (anchor.width - width) / 2, width, window.innerWidth)}px`;
    box.current.style.top = `${isBelow ? below : above}px`;
  }, [anchor, side]);
  return (
    <div ref={box} className="ui-tooltip" role="tooltip">
      {content}
    </div>
  );
}
