import { useLayoutEffect, useRef } from "react";
import { createPortal } from "react-dom";
import { keepInside } from "../keepInside";
import { useDismiss } from "../useDismiss";
import { Menu, type MenuEntry } from "./Menu";

interface ContextMenuProps {
  /** Where it was asked for, in the window. */
  x: number;
  y: number;
  label: string;
  items: readonly MenuEntry[];
  onClose: () => void;
  /** When a key has asked for it. */
  takesFocus?: boolean;
}

/** A menu at the pointer. It is open for as long as it is rendered. */
export function ContextMenu({ x, y, label, items, onClose, takesFocus }: ContextMenuProps) {
  const menu = useRef<HTMLDivElement>(null);
  useDismiss({ isOpen: true, onClose, inside: [menu], closesOnScroll: true });
  useLayoutEffect(() => {
    if (!menu.current) return;
    const { width, height } = menu.current.getBoundingClientRect();
    menu.current.style.left = `${keepInside(x, width, window.innerWidth)}px`;
    menu.current.style.top = `${keepInside(y, height, window.innerHeight)}px`;
  }, [x, y]);
  return createPortal(
    <Menu
      label={label}
      items={items}
      onClose={onClose}
      menuRef={menu}
      takesFocus={takesFocus}
      className="ui-context-menu"
    />,
    document.body,
  );
}
