/*
 * Wraps a menu row and shows a panel beside it, while the parent holds the open state and changes
 * it through `onToggle`. Pointer and keys both ask the parent to open; once the panel is mounted,
 * a layout effect places it, and moves the focus into it only if a key had asked.
 */
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from "react";
import { keepInside } from "../keepInside";
import { focusablesIn } from "../moveFocus";

interface SubmenuProps {
  isOpen: boolean;
  onToggle: (isOpen: boolean) => void;
  content: ReactNode;
  /** The row that it belongs to. */
  children: ReactNode;
}

/** Shows more beside a row, under the pointer or with the right arrow key. */
export function Submenu({ isOpen, onToggle, content, children }: SubmenuProps) {
  const row = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLDivElement>(null);
  // A ref, because it has to outlast the render between the key press and the effect, and needs no
  // render of its own.
  const asksForFocus = useRef(false);

  useLayoutEffect(() => {
    const box = panel.current;
    if (!isOpen || !box || !row.current) return;
    placeBeside(row.current, box);
    if (asksForFocus.current) focusablesIn(box)[0]?.focus();
    asksForFocus.current = false;
  }, [isOpen]);

  const handleKeyDown = (event: KeyboardEvent) => {
    const isInPanel = event.target instanceof Node && panel.current?.contains(event.target);
    if (!isInPanel && ["ArrowRight", "Enter", " "].includes(event.key)) {
      asksForFocus.current = true;
      onToggle(true);
    } else if (
      isInPanel &&
      ["ArrowLeft", "Escape"].includes(event.key) &&
      !event.defaultPrevented
    ) {
      // The focus goes back to the row first, since closing unmounts the panel together with
      // whatever in it is focused.
      row.current?.querySelector("button")?.focus();
      onToggle(false);
    } else return;
    // Otherwise `moveFocusByArrow` on the surrounding menu would act on the same arrow, and Enter
    // would click the row's button as well.
    event.preventDefault();
    event.stopPropagation();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only follows what happens to the row.
    <div
      ref={row}
      className="ui-menu__parent"
      onMouseEnter={() => onToggle(true)}
      onMouseLeave={() => onToggle(false)}
      onKeyDown={handleKeyDown}
    >
      {children}
      {isOpen && (
        <div ref={panel} className="ui-menu__side">
          <div className="ui-popup">{content}</div>
        </div>
      )}
    </div>
  );
}

function placeBeside(row: Element, panel: HTMLElement): void {
  const { left, right, top } = row.getBoundingClientRect();
  const { width, height } = panel.getBoundingClientRect();
  // In a window 1000 px wide, a row from 700 to 900 has no room for a panel of 200 at its right,
  // so the panel starts at 500.
  const isRoomBeside = right + width <= window.innerWidth;
  panel.style.left = `${isRoomBeside ? right : keepInside(left - width, width, window.innerWidth)}px`;
  panel.style.top = `${keepInside(top - 4, height, window.innerHeight)}px`;
}
