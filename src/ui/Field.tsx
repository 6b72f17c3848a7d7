import "./Field.css";
import { type ReactNode, useId } from "react";
import { cn } from "./cn";

/** What a control takes over to belong to its label and hint. */
interface FieldControlProps {
  id: string;
  "aria-describedby"?: string;
  "aria-invalid"?: true;
}

export interface FieldTexts {
  /** Of the control, where something else on the page names it. */
  id?: string;
  label?: ReactNode;
  /** Explains, below the control. */
  hint?: ReactNode;
  /** Says what is wrong, in place of the hint. */
  error?: ReactNode;
}

interface FieldProps extends FieldTexts {
  className?: string;
  children: (control: FieldControlProps) => ReactNode;
}

/** A control of a form with its label above and its hint below. */
export function Field({ id: givenId, label, hint, error, className, children }: FieldProps) {
  const ownId = useId();
  const id = givenId ?? ownId;
  const note = error || hint;
  return (
    <div className={cn("ui-field", className)}>
      {label && <label htmlFor={id}>{label}</label>}
      {children({
        id,
        "aria-describedby": note ? `${id}note` : undefined,
        "aria-invalid": error ? true : undefined,
      })}
      {note && (
        <p id={`${id}note`} className={error ? "ui-field__error" : "ui-field__hint"}>
          {note}
        </p>
      )}
    </div>
  );
}
