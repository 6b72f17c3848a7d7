import "./Switch.css";
import type { ComponentProps } from "react";
import { cn } from "./cn";

interface SwitchProps extends Omit<ComponentProps<"button">, "onChange"> {
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/** Takes effect at once. It needs a name: an `aria-label`, or a label for its `id`. */
export const Switch = ({ checked, onChange, className, ...rest }: SwitchProps) => (
  <button
    type="button"
    role="switch"
    aria-checked={checked}
    onClick={() => onChange(!checked)}
    {...rest}
    className={cn("ui-switch", className)}
  />
);
