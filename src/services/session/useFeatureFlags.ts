import { useEffect, useState } from "react";
import type { FeatureFlags } from "../records/featureFlags";
import { FEATURE_FLAGS_TTL_MS, getFeatureFlags } from "./getFeatureFlags";

/** Undefined until the service has answered. */
export function useFeatureFlags(): FeatureFlags | undefined {
  const [flags, setFlags] = useState<FeatureFlags>();
  useEffect(() => {
    let isGone = false;
    let timer = 0;
    const ask = async () => {
      const answer = await getFeatureFlags();
      if (!isGone) setFlags(answer);
    };
    // The author may have been away to give the service what it lacks. It is seen within a minute.
    const askAgain = () => {
      clearTimeout(timer);
      timer = window.setTimeout(ask, FEATURE_FLAGS_TTL_MS);
      void ask();
    };
    void ask();
    window.addEventListener("focus", askAgain);
    return () => {
      isGone = true;
      clearTimeout(timer);
      window.removeEventListener("focus", askAgain);
    };
  }, []);
  return flags;
}
