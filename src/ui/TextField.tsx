import type { ComponentProps } from "react";
import { cn } from "./cn";
import { Field, type FieldTexts } from "./Field";

type TextFieldProps = FieldTexts & ComponentProps<"input">;

/** A line to write on. `className` goes to the whole field. Without a label it needs an `aria-label`. */
export const TextField = ({ id, label, hint, error, className, ...rest }: TextFieldProps) => (
  <Field {...{ id, label, hint, error, className }}>
    {(control) => <input type="text" className="ui-input" {...control} {...rest} />}
  </Field>
);

type TextAreaProps = FieldTexts & ComponentProps<"textarea">;

export const TextArea = ({ id, label, hint, error, className, ...rest }: TextAreaProps) => (
  <Field {...{ id, label, hint, error, className }}>
    {(control) => (
      <textarea rows={3} className={cn("ui-input", "ui-input--area")} {...control} {...rest} />
    )}
  </Field>
);

type NumberFieldProps = Omit<TextFieldProps, "value" | "onChange"> & {
  value: number | undefined;
  /** Told undefined while there is no number in the field. */
  onChange: (value: number | undefined) => void;
  /** Stands behind the number. */
  unit?: string;
};

export const NumberField = ({
  id,
  label,
  hint,
  error,
  className,
  value,
  onChange,
  unit,
  ...rest
}: NumberFieldProps) => (
  <Field {...{ id, label, hint, error, className }}>
    {(control) => (
      <span className="ui-number">
        <input
          type="number"
          className="ui-input"
          value={value ?? ""}
          onChange={({ target }) =>
            onChange(Number.isNaN(target.valueAsNumber) ? undefined : target.valueAsNumber)
          }
          {...control}
          {...rest}
        />
        {unit}
      </span>
    )}
  </Field>
);
