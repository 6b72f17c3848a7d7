import "./Button.css";
import { type ComponentProps, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { cn } from "./cn";

export interface ButtonProps extends ComponentProps<"button"> {
  /** Bare words in bars, a frame in forms, ink for the one next step. */
  variant?: "ghost" | "framed" | "filled";
  /** 28 px high in bars, 32 px in forms; the icon sizes are as wide as high. */
  size?: "small" | "medium" | "icon-sm" | "icon";
}

export function Button({
  ref,
  variant = "framed",
  size = "medium",
  className,
  ...rest
}: ButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  useImperativeHandle(ref, () => button.current!, []);
  const hadFocus = useRef(false);
  // The browser takes the focus from a button that is switched off while it works.
  useLayoutEffect(() => {
    const { activeElement, body } = document;
    if (rest.disabled) hadFocus.current = activeElement === button.current;
    else if (hadFocus.current && activeElement === body) button.current?.focus();
  }, [rest.disabled]);
  return (
    <button
      ref={button}
      type="button"
      className={cn("ui-button", `ui-button--${variant}`, `ui-button--${size}`, className)}
      {...rest}
    />
  );
}
