/*
 * Shows the sign-in form and hands email and password to useSignIn, which tells whether an attempt
 * is running and what went wrong. During an attempt the fields and the button are disabled, and an
 * error brings the focus back to the password. useFirstSignIn decides whether the note about a new
 * account appears.
 */
import "./LoginScreen.css";
import { type FormEvent, useEffect, useRef, useState } from "react";
import { Button } from "../../ui/Button";
import { Field } from "../../ui/Field";
import { Spinner } from "../../ui/Spinner";
import { webHostName } from "../webHostName";
import { PasswordField } from "./PasswordField";
import { useFirstSignIn } from "./useFirstSignIn";
import { type OnLogin, useSignIn } from "./useSignIn";

/** The title page of a book that lies on the desk. `onLogin` is called once the session is stored. */
export function LoginScreen({ onLogin }: { onLogin: OnLogin }) {
  const [email, setEmail] = useState("");
  const [password, setPassword] = useState("");
  const { isBusy, error, signIn } = useSignIn(onLogin);
  const isFirst = useFirstSignIn();
  const passwordField = useRef<HTMLInputElement>(null);
  // The fields lose the focus while they are disabled. What is typed now is another password.
  useEffect(() => {
    // Without an error the focus stays where it is, which at first is the email field. The effect
    // runs when the error changes, so a second failure with the same text moves the focus only if
    // the error was cleared in between.
    if (!error) return;
    // Needs isBusy to have ended by the time the error shows, since a disabled field can't take
    // the focus.
    passwordField.current?.focus();
    passwordField.current?.select();
  }, [error]);

  const handleSubmit = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and load the page anew, and the state
    // would be gone.
    event.preventDefault();
    // The outcome isn't read from the call: a failure comes back as error, a success through
    // onLogin.
    signIn(email, password);
  };
  return (
    <main className="sign-in">
      <div className="sign-in__volume">
        <div className="sign-in__page">
          <h1>Quillet</h1>
          <p>Sign in with your Vantorel account</p>
          <form onSubmit={handleSubmit}>
            <Field label="Email">
              {(control) => (
                <input
                  {...control}
                  className="sign-in__line"
                  type="email"
                  autoComplete="email"
                  placeholder="you@example.com"
                  required
                  // biome-ignore lint/a11y/noAutofocus: there is nothing else to do here.
                  autoFocus
                  disabled={isBusy}
                  value={email}
                  onChange={({ target }) => setEmail(target.value)}
                />
              )}
            </Field>
            <PasswordField
              ref={passwordField}
              value={password}
              onChange={setPassword}
              disabled={isBusy}
            />
            {error && (
              <p className="sign-in__error" role="alert">
                {error}
              </p>
            )}
            <Button variant="filled" type="submit" disabled={isBusy || !email || !password}>
              {isBusy && <Spinner />}
              {isBusy ? "Signing in…" : "Sign In"}
            </Button>
            {isFirst && (
              <p className="sign-in__first">
                Nobody has an account on this computer yet. Signing in creates yours.
              </p>
            )}
          </form>
          <footer>Quillet connects to your Vantorel account at {webHostName()}</footer>
        </div>
      </div>
    </main>
  );
}
