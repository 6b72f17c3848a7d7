import "../Popup.css";
import "./Menu.css";
import { type ComponentProps, type ReactNode, type RefObject, useState } from "react";
import { cn } from "../cn";
import { MaterialSymbol } from "../icons/MaterialSymbol";
import { keepFocus } from "../keepFocus";
import { moveFocusByArrow } from "../moveFocus";
import { usePopupFocus } from "../usePopupFocus";
import { Submenu } from "./Submenu";

export interface MenuDropdownItem {
  /** What it says. No two in one menu say the same. */
  label: string;
  /** The name of a symbol. */
  icon?: string;
  /** Only shown: the menu binds no keys. */
  shortcut?: string;
  onClick?: () => void;
  disabled?: boolean;
  /** For what destroys something. */
  isDangerous?: boolean;
  /** What stands beside the row while the pointer is on it. */
  submenuContent?: (closeMenu: () => void) => ReactNode;
  /** Stands in place of the row. */
  customContent?: ReactNode | ((closeMenu: () => void) => ReactNode);
}

export type MenuEntry = MenuDropdownItem | { type: "separator" };

export const isSeparator = (entry: MenuEntry): entry is { type: "separator" } =>
  "type" in entry && entry.type === "separator";

interface MenuProps extends ComponentProps<"div"> {
  /** The menu's accessible name. */
  label: string;
  items: readonly MenuEntry[];
  onClose: () => void;
  menuRef: RefObject<HTMLDivElement | null>;
  /** When it was opened with the keyboard. */
  takesFocus?: boolean;
}

/** The open menu itself. Where it lies and what closes it from outside is for others to say. */
export function Menu(props: MenuProps) {
  const { label, items, onClose, menuRef, takesFocus = false, className, ...rest } = props;
  const [openSubmenu, setOpenSubmenu] = useState<string | null>(null);
  usePopupFocus(menuRef, takesFocus);
  return (
    <div
      ref={menuRef}
      role="menu"
      aria-label={label}
      tabIndex={-1}
      onMouseDown={keepFocus}
      onKeyDown={moveFocusByArrow}
      {...rest}
      className={cn("ui-popup", "ui-menu", className)}
    >
      {items.map((entry, index) => {
        // biome-ignore lint/suspicious/noArrayIndexKey: separators have nothing else to go by.
        if (isSeparator(entry)) return <hr key={index} />;
        const { label, customContent, submenuContent } = entry;
        if (customContent) {
          const isMade = typeof customContent === "function";
          return <div key={label}>{isMade ? customContent(onClose) : customContent}</div>;
        }
        if (!submenuContent || entry.disabled) {
          return <MenuRow key={label} item={entry} onClose={onClose} />;
        }
        return (
          <Submenu
            key={label}
            isOpen={openSubmenu === label}
            onToggle={(isOpen) => setOpenSubmenu(isOpen ? label : null)}
            content={submenuContent(onClose)}
          >
            <MenuRow item={entry} onClose={onClose} isOpen={openSubmenu === label} />
          </Submenu>
        );
      })}
    </div>
  );
}

interface MenuRowProps {
  item: MenuDropdownItem;
  onClose: () => void;
  /** Of a row with a submenu. */
  isOpen?: boolean;
}

function MenuRow({ item, onClose, isOpen }: MenuRowProps) {
  const { label, icon, shortcut, disabled, isDangerous, submenuContent, onClick } = item;
  return (
    <button
      type="button"
      role="menuitem"
      className={cn("ui-menu__row", isDangerous && "ui-menu__row--dangerous")}
      // Not `disabled`: a press on it would take the focus from the text.
      aria-disabled={disabled}
      aria-haspopup={submenuContent && "menu"}
      aria-expanded={isOpen}
      onClick={() => {
        if (disabled || submenuContent || !onClick) return;
        onClick();
        onClose();
      }}
    >
      {icon && <MaterialSymbol name={icon} size={18} />}
      {label}
      {shortcut && <kbd>{shortcut}</kbd>}
      {submenuContent && <MaterialSymbol name="keyboard_arrow_right" size={16} />}
    </button>
  );
}
