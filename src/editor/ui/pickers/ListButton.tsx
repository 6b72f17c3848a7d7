import "./ListButtons.css";
import type { CSSProperties, ReactNode } from "react";
import { cn } from "../../../ui/cn";
import { IconButton } from "../../../ui/IconButton";
import { keepFocus } from "../../../ui/keepFocus";

interface ListButtonProps {
  title: string;
  /** Absent where the button switches nothing. */
  active?: boolean;
  disabled?: boolean;
  onClick?: () => void;
  className?: string;
  style?: CSSProperties;
  /** An icon. */
  children?: ReactNode;
}

/** Unlike other buttons of the bar, it lies on light ink while it is on: it shows a state, no mode. */
export const ListButton = (props: ListButtonProps) => {
  const { title, active, disabled = false, onClick, className, style, children } = props;
  return (
    <IconButton
      label={title}
      size="icon"
      className={cn(
        "docx-list-button",
        active && "docx-list-button-active",
        disabled && "docx-list-button-disabled",
        className,
      )}
      style={style}
      aria-pressed={active}
      disabled={disabled}
      onMouseDown={keepFocus}
      onClick={onClick}
    >
      {children}
    </IconButton>
  );
};
