import "./Checkbox.css";
import type { ComponentProps, ReactNode } from "react";
import { cn } from "./cn";

interface CheckboxProps extends Omit<ComponentProps<"input">, "type" | "onChange"> {
  label: ReactNode;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/** A box to tick, with its words. `className` goes to both together. */
export const Checkbox = ({ label, onChange, className, ...rest }: CheckboxProps) => (
  <label className={cn("ui-checkbox", className)}>
    <input type="checkbox" onChange={({ target }) => onChange(target.checked)} {...rest} />
    {label}
  </label>
);
