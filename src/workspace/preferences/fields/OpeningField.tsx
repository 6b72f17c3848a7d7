import "./OpeningField.css";
import { Field } from "../../../ui/Field";

interface OpeningFieldProps {
  label: string;
  hint: string;
  /** What the button does, and how things stand. */
  action: string;
  summary: string;
  onOpen: () => void;
}

/** Preferences that have a window of their own. */
export const OpeningField = ({ label, hint, action, summary, onOpen }: OpeningFieldProps) => (
  <Field label={label} hint={hint}>
    {(control) => (
      <button
        {...control}
        aria-label={`${label}: ${action} ${summary}`}
        type="button"
        className="opening-field"
        onClick={onOpen}
      >
        <span>{action}</span> <small>{summary}</small> →
      </button>
    )}
  </Field>
);
