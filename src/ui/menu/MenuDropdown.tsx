/*
 * Joins a button with a label to a menu that is rendered into the body only while it is open.
 * `usePopup` supplies the open state, the trigger's props, the refs and the menu's style, and its
 * `close` is handed to `Menu`, which calls it after an item has run.
 */
import type { ReactNode } from "react";
import { createPortal } from "react-dom";
import { Button } from "../Button";
import { MaterialSymbol } from "../icons/MaterialSymbol";
import { usePopup } from "../usePopup";
import { Menu, type MenuEntry } from "./Menu";

interface MenuDropdownProps {
  /**
   * Also names the menu if it is a string and there is no `ariaLabel`; any other node can't be an
   * accessible name, so the menu is then called "Menu".
   */
  label: ReactNode;
  items: readonly MenuEntry[];
  disabled?: boolean;
  /** The accessible name, where the label is no text. */
  ariaLabel?: string;
}

/** A word in a bar that opens a menu. */
export function MenuDropdown({ label, items, disabled, ariaLabel }: MenuDropdownProps) {
  const popup = usePopup({ disabled, gapPx: 2 });
  return (
    <div ref={popup.containerRef} className="ui-popup-place">
      <Button
        variant="ghost"
        size="small"
        className="ui-menu-trigger"
        disabled={disabled}
        aria-label={ariaLabel}
        aria-haspopup="menu"
        {...popup.triggerProps}
      >
        {label}
        <MaterialSymbol name="arrow_drop_down" size={16} />
      </Button>
      {popup.isOpen &&
        createPortal(
          <Menu
            label={ariaLabel ?? (typeof label === "string" ? label : "Menu")}
            items={items}
            onClose={popup.close}
            menuRef={popup.dropdownRef}
            style={popup.dropdownStyle}
            takesFocus={popup.takesFocus}
          />,
          document.body,
        )}
    </div>
  );
}
