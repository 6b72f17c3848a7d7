import { useEffect, useState } from "react";
import type { UserEmail } from "../../../services/records/userProfile";
import type { WritingProfile } from "../../../services/records/writingProfile";
import { writingIntelligenceService } from "../../../services/writingIntelligenceService";

const RELOAD_MS = 30_000;

export interface WritingAccount {
  token: string | null;
  userEmail?: UserEmail;
}

export interface LoadedProfile {
  /** Null when there is none or it can't be had. */
  profile: WritingProfile | null;
  isLoading: boolean;
}

/** Loads at once for each new `reader`, and then again and again; not at all for null. */
export function useWritingProfile(
  { token, userEmail }: WritingAccount,
  reader: string | null,
): LoadedProfile {
  const [loaded, setLoaded] = useState<LoadedProfile>({ profile: null, isLoading: false });
  useEffect(() => {
    if (!reader || !token) return;
    let isWanted = true;
    const load = async () => {
      setLoaded(({ profile }) => ({ profile, isLoading: true }));
      writingIntelligenceService.init(token, userEmail);
      const profile = await writingIntelligenceService.fetchProfile();
      if (isWanted) setLoaded({ profile, isLoading: false });
    };
    void load();
    const timer = setInterval(load, RELOAD_MS);
    return () => {
      isWanted = false;
      clearInterval(timer);
    };
  }, [reader, token, userEmail]);
  return loaded;
}
