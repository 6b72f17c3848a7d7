import "./Notice.css";
import { CircleAlert, CircleCheck, Info, TriangleAlert, X } from "lucide-react";
import type { ReactNode } from "react";
import { cn } from "./cn";
import { IconButton } from "./IconButton";

const ICONS = {
  error: CircleAlert,
  warning: TriangleAlert,
  success: CircleCheck,
  info: Info,
};

interface NoticeProps {
  type: keyof typeof ICONS;
  /** With it, a cross at the end of the line. */
  onDismiss?: () => void;
  className?: string;
  children: ReactNode;
}

/** One line above what was there. What the author sees or has typed below it stays. */
export function Notice({ type, onDismiss, className, children }: NoticeProps) {
  const Icon = ICONS[type];
  return (
    <div
      role={type === "error" ? "alert" : "status"}
      className={cn("ui-notice", `ui-notice--${type}`, className)}
    >
      <Icon size={16} aria-hidden="true" />
      <div>{children}</div>
      {onDismiss && (
        <IconButton label="Dismiss" onClick={onDismiss}>
          <X size={16} />
        </IconButton>
      )}
    </div>
  );
}
