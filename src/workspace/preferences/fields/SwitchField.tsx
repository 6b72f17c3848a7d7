/*
 * Shows a switch inside a labelled field and keeps no state: the value comes from the parent, and
 * a change is handed back to it.
 */
import "./SwitchField.css";
import { Field } from "../../../ui/Field";
import { Switch } from "../../../ui/Switch";

interface SwitchFieldProps {
  label: string;
  hint: string;
  value: boolean;
  onChange: (value: boolean) => void;
}

/** Has its switch beside the label. */
export const SwitchField = ({ label, hint, value, onChange }: SwitchFieldProps) => (
  <Field label={label} hint={hint} className="switch-field">
    {(control) => <Switch {...control} checked={value} onChange={onChange} />}
  </Field>
);
