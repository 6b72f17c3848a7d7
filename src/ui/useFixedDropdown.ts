import { type CSSProperties, type MouseEvent, useLayoutEffect, useRef, useState } from "react";
import { keepInside } from "./keepInside";
import { useDismiss } from "./useDismiss";

interface FixedDropdownOptions {
  isOpen: boolean;
  onClose: () => void;
  /** Which edges of the popup and its trigger line up. */
  align?: "left" | "right";
  /** Between the trigger and the popup. */
  gapPx?: number;
  /** Also closes on presses that go no further, and before anything else acts on a press. */
  hearsStoppedPresses?: boolean;
}

/** Hangs a popup below its trigger, free of any scrolling box around it, and says when to close it. */
export function useFixedDropdown<Container extends HTMLElement = HTMLDivElement>(
  options: FixedDropdownOptions,
) {
  const { isOpen, onClose, align = "left", gapPx = 4, hearsStoppedPresses } = options;
  /** For the element that is the trigger or holds it. */
  const containerRef = useRef<Container>(null);
  const dropdownRef = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState({ top: 0, left: 0 });

  useLayoutEffect(() => {
    if (!isOpen || !containerRef.current) return;
    const trigger = containerRef.current.getBoundingClientRect();
    const popup = dropdownRef.current?.getBoundingClientRect() ?? new DOMRect();
    setPlace(placeBelow({ trigger, popup, align, gapPx }));
  }, [isOpen, align, gapPx]);
  useDismiss({
    isOpen,
    onClose,
    inside: [containerRef, dropdownRef],
    hearsStoppedPresses,
    closesOnScroll: true,
  });

  const dropdownStyle: CSSProperties = {
    position: "fixed",
    ...place,
    zIndex: "var(--doc-layer-menu)",
  };
  return { containerRef, dropdownRef, dropdownStyle, handleMouseDown };
}

/** Leaves the caret and the selection in the text. The press goes on, to close what else is open. */
function handleMouseDown(event: MouseEvent): void {
  event.preventDefault();
}

interface Placement {
  trigger: DOMRect;
  popup: DOMRect;
  align: "left" | "right";
  gapPx: number;
}

function placeBelow({ trigger, popup, align, gapPx }: Placement) {
  const left = align === "right" && popup.width ? trigger.right - popup.width : trigger.left;
  const below = trigger.bottom + gapPx;
  const above = trigger.top - gapPx - popup.height;
  const goesAbove = below + popup.height > window.innerHeight && above >= 0;
  return {
    top: goesAbove ? above : keepInside(below, popup.height, window.innerHeight),
    left: keepInside(left, popup.width, window.innerWidth),
  };
}
