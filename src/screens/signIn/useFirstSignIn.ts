import { useEffect, useState } from "react";
import { getLocalUserEmail } from "../../services/request/localUserEmail";
import { getFeatureFlags } from "../../services/session/getFeatureFlags";

/** Whether nobody has an account on this computer yet, so that signing in creates one. */
export function useFirstSignIn(): boolean {
  const [isFirst, setIsFirst] = useState(false);
  useEffect(() => {
    // The flags are kept for a while: who has signed in just now has an account.
    if (getLocalUserEmail()) return;
    let isGone = false;
    getFeatureFlags().then(({ firstSignIn = false }) => {
      if (!isGone) setIsFirst(firstSignIn);
    });
    return () => {
      isGone = true;
    };
  }, []);
  return isFirst;
}
