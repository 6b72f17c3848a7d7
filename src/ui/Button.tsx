import "./Button.css";
import type { ComponentProps } from "react";
import { cn } from "./cn";

export interface ButtonProps extends ComponentProps<"button"> {
  /** Bare words in bars, a frame in forms, ink for the one next step. */
  variant?: "ghost" | "framed" | "filled";
  /** 28 px high in bars, 32 px in forms; the icon sizes are as wide as high. */
  size?: "small" | "medium" | "icon-sm" | "icon";
}

export const Button = ({
  variant = "framed",
  size = "medium",
  className,
  ...rest
}: ButtonProps) => (
  <button
    type="button"
    className={cn("ui-button", `ui-button--${variant}`, `ui-button--${size}`, className)}
    {...rest}
  />
);
