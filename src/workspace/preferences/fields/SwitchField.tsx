import "./SwitchField.css";
import { Field } from "../../../ui/Field";
import { Switch } from "../../../ui/Switch";

interface SwitchFieldProps {
  label: string;
  hint: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/** Has its switch beside the label. */
export const SwitchField = ({ label, hint, ...rest }: SwitchFieldProps) => (
  <Field label={label} hint={hint} className="switch-field">
    {(control) => <Switch {...control} {...rest} />}
  </Field>
);
