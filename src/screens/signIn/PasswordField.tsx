/*
 * Renders a labelled password input with a button that switches between hidden and readable text.
 * The text belongs to the caller, who gets each edit through `onChange` and passes it back as
 * `value`. Only the visibility is state of its own.
 */
import { type Ref, useState } from "react";
import { Field } from "../../ui/Field";

interface PasswordFieldProps {
  ref: Ref<HTMLInputElement>;
  value: string;
  onChange: (value: string) => void;
  disabled: boolean;
}

export function PasswordField({ ref, value, onChange, disabled }: PasswordFieldProps) {
  // Starts hidden. Switching changes just the input's `type`, so the element behind `ref` and the
  // text in it stay.
  const [isVisible, setIsVisible] = useState(false);
  return (
    <Field label="Password" className="sign-in__password">
      {(control) => (
        <>
          <input
            {...control}
            ref={ref}
            className="sign-in__line"
            type={isVisible ? "text" : "password"}
            autoComplete="current-password"
            placeholder="••••••••"
            required
            disabled={disabled}
            value={value}
            onChange={({ target }) => onChange(target.value)}
          />
          <button
            type="button"
            tabIndex={-1}
            aria-label={isVisible ? "Hide password" : "Show password"}
            // The caret stays in the password.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => setIsVisible(!isVisible)}
          >
            {isVisible ? "Hide" : "Show"}
          </button>
        </>
      )}
    </Field>
  );
}
