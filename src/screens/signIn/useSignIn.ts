/*
 * Takes an attempt to sign in from the typed address and password to a stored token, and then
 * hands token and profile to the caller. Each way it can fail ends as text in `error`.
 */
import { useState } from "react";
import type { UserProfile } from "../../services/records/userProfile";
import { loginLocalUser } from "../../services/session/loginLocalUser";
import { setStoredToken } from "../../services/session/tokenStore";
import { failureText } from "../failureText";

export type OnLogin = (token: string, profile: UserProfile) => void;

/** Signs the author in and keeps the session; `error` says why the last attempt failed. */
export function useSignIn(onLogin: OnLogin) {
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const signIn = async (email: string, password: string) => {
    // Only the address is trimmed: spaces in a password count.
    const address = email.trim();
    if (!address || !password || isBusy) return;
    setError(null);
    setIsBusy(true);
    try {
      const profile = await loginLocalUser(address, password);
      if (profile.token) {
        // Stored before `onLogin` runs. If storing fails, `onLogin` is not called and the failure
        // is shown.
        await setStoredToken(profile.token);
        onLogin(profile.token, profile);
      } else {
        setError("Login succeeded but no auth token was returned. Please contact support.");
      }
    } catch (failure) {
      setError(failureText(failure, "Login failed. Please check your credentials."));
    } finally {
      setIsBusy(false);
    }
  };
  return { isBusy, error, signIn };
}
