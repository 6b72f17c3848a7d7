import "./ChoiceField.css";
import { Button } from "../../../ui/Button";
import { Field } from "../../../ui/Field";

interface ChoiceFieldProps {
  label: string;
  hint?: string;
  options: readonly { value: string; label: string }[];
  value: string;
  onChange: (value: string) => void;
}

/** A few choices that all can be seen, two to a line. */
export const ChoiceField = ({ label, hint, options, value, onChange }: ChoiceFieldProps) => (
  <Field label={label} hint={hint}>
    {(control) => (
      // biome-ignore lint/a11y/useSemanticElements: a fieldset has no label above its frame.
      <div {...control} role="group" aria-label={label} className="choice-field">
        {options.map((option) => (
          <Button
            key={option.value}
            aria-pressed={option.value === value}
            onClick={() => onChange(option.value)}
          >
            {option.label}
          </Button>
        ))}
      </div>
    )}
  </Field>
);
