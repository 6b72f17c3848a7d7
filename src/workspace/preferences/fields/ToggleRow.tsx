/*
 * Draws a checkbox whose visible label also holds a small hint. Assistive technology gets the two
 * apart: the label alone is the name, and the hint is tied on as a description through a generated
 * id.
 */
import "./ToggleRow.css";
import { useId } from "react";
import { Checkbox } from "../../../ui/Checkbox";

interface ToggleRowProps {
  label: string;
  hint?: string;
  checked: boolean;
  disabled?: boolean;
  onChange: (checked: boolean) => void;
}

/** A box to tick, with what it means below. */
export function ToggleRow({ label, hint, ...rest }: ToggleRowProps) {
  const hintId = useId();
  return (
    <Checkbox
      {...rest}
      className="toggle-row"
      aria-label={label}
      aria-describedby={hint && hintId}
      label={
        <span>
          {label}
          {hint && <small id={hintId}>{hint}</small>}
        </span>
      }
    />
  );
}
