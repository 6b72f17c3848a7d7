import { createPortal } from "react-dom";
import { Button } from "../Button";
import { MaterialSymbol } from "../icons/MaterialSymbol";
import { Tooltip } from "../Tooltip";
import { usePopup } from "../usePopup";
import { Menu, type MenuEntry } from "./Menu";

interface MenuButtonProps {
  /** Its name, which is also the menu's, and what its tooltip says. */
  label: string;
  /** The name of a symbol. */
  icon: string;
  items: readonly MenuEntry[];
  disabled?: boolean;
  testId?: string;
  /** Of the menu. */
  className?: string;
}

/** An icon that opens a menu, which ends where the icon ends. */
export function MenuButton({ label, icon, items, disabled, testId, className }: MenuButtonProps) {
  const popup = usePopup({ disabled, align: "right" });
  return (
    <div ref={popup.containerRef} className="ui-popup-place">
      <Tooltip content={!popup.isOpen && label}>
        <Button
          variant="ghost"
          size="icon-sm"
          disabled={disabled}
          aria-label={label}
          aria-haspopup="menu"
          data-testid={testId}
          {...popup.triggerProps}
        >
          <MaterialSymbol name={icon} />
        </Button>
      </Tooltip>
      {popup.isOpen &&
        createPortal(
          <Menu
            label={label}
            items={items}
            onClose={popup.close}
            menuRef={popup.dropdownRef}
            className={className}
            style={popup.dropdownStyle}
            takesFocus={popup.takesFocus}
          />,
          document.body,
        )}
    </div>
  );
}
