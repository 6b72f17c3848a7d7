import type { ReactNode } from "react";
import { cn } from "../cn";
import { Field, type FieldTexts } from "../Field";
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from "./Select";

interface SelectFieldProps<Value extends string> extends FieldTexts {
  options: readonly { value: Value; label: ReactNode; disabled?: boolean }[];
  /** One that is no option leaves the field empty. */
  value: string | undefined;
  onChange: (value: Value) => void;
  placeholder?: string;
  disabled?: boolean;
  /** Where there is no visible label. */
  "aria-label"?: string;
  /** Of the whole field. */
  className?: string;
}

/** A choice among a few, in a form. */
export function SelectField<Value extends string>(props: SelectFieldProps<Value>) {
  const { options, value, onChange, placeholder, disabled, className, ...texts } = props;
  const chosen = options.find((option) => option.value === value);
  return (
    <Field {...texts} className={className}>
      {(control) => (
        <Select
          value={chosen?.value}
          disabled={disabled}
          onValueChange={(picked) => {
            const option = options.find((candidate) => candidate.value === picked);
            if (option) onChange(option.value);
          }}
        >
          <SelectTrigger
            {...control}
            aria-label={props["aria-label"]}
            className={cn("ui-input", "ui-select--field")}
            // In a form there is no text to leave the focus in.
            onMouseDown={({ currentTarget }) => currentTarget.focus()}
          >
            <SelectValue placeholder={placeholder}>{chosen?.label}</SelectValue>
          </SelectTrigger>
          <SelectContent>
            {options.map((option) => (
              <SelectItem key={option.value} value={option.value} disabled={option.disabled}>
                {option.label}
              </SelectItem>
            ))}
          </SelectContent>
        </Select>
      )}
    </Field>
  );
}
