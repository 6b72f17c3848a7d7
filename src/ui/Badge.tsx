import "./Badge.css";
import type { CSSProperties, ReactNode } from "react";
import { cn } from "./cn";

interface BadgeProps {
  /** Any CSS colour; the words stay readable on it. */
  color?: string;
  className?: string;
  children: ReactNode;
}

/** A word or two about the thing beside it: its kind, its state, a number. */
export const Badge = ({ color, className, children }: BadgeProps) => (
  <span
    className={cn("ui-badge", className)}
    style={{ "--ui-badge-color": color } as CSSProperties}
  >
    {children}
  </span>
);
