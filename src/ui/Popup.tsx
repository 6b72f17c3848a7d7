import "./Popup.css";
import {
  type CSSProperties,
  cloneElement,
  type ReactElement,
  type ReactNode,
  type RefObject,
} from "react";
import { createPortal } from "react-dom";
import type { ButtonProps } from "./Button";
import { cn } from "./cn";
import { keepFocus } from "./keepFocus";
import { moveFocusByArrow } from "./moveFocus";
import { Tooltip } from "./Tooltip";
import { usePopup } from "./usePopup";
import { usePopupFocus } from "./usePopupFocus";

interface PopupProps {
  /** The button that opens and closes it. Disabled, it shows no popup. */
  trigger: ReactElement<ButtonProps>;
  /** Shown at the trigger while the popup is closed. */
  tooltip?: string;
  /** The popup's accessible name. */
  label: string;
  align?: "left" | "right";
  /** Of the popup. */
  className?: string;
  children: ReactNode | ((close: () => void) => ReactNode);
}

/** What a button opens right below itself. The text keeps the caret and the selection. */
export function Popup({ trigger, tooltip, label, align, className, children }: PopupProps) {
  const popup = usePopup({ disabled: trigger.props.disabled, align });
  return (
    <div ref={popup.containerRef} className="ui-popup-place">
      <Tooltip content={!popup.isOpen && tooltip}>
        {cloneElement(trigger, { "aria-haspopup": "true", ...popup.triggerProps })}
      </Tooltip>
      {popup.isOpen &&
        createPortal(
          <PopupPanel
            panelRef={popup.dropdownRef}
            label={label}
            className={className}
            style={popup.dropdownStyle}
            takesFocus={popup.takesFocus}
          >
            {typeof children === "function" ? children(popup.close) : children}
          </PopupPanel>,
          document.body,
        )}
    </div>
  );
}

interface PopupPanelProps {
  panelRef: RefObject<HTMLDivElement | null>;
  label: string;
  className?: string;
  style: CSSProperties;
  takesFocus: boolean;
  children: ReactNode;
}

function PopupPanel(props: PopupPanelProps) {
  const { panelRef, label, className, style, takesFocus, children } = props;
  usePopupFocus(panelRef, takesFocus);
  return (
    <div
      ref={panelRef}
      role="dialog"
      aria-label={label}
      className={cn("ui-popup", className)}
      style={style}
      onMouseDown={keepFocus}
      onKeyDown={moveFocusByArrow}
    >
      {children}
    </div>
  );
}
