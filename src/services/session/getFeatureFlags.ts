import type { FeatureFlags } from "../records/featureFlags";
import { apiRequest } from "../request/apiRequest";

export const FEATURE_FLAGS_TTL_MS = 60_000;

/** What holds while the service can't be asked. */
const FALLBACK: FeatureFlags = {
  codexEnabled: true,
  quilldeskEnabled: true,
  engineSelectionEnabled: true,
  characterChatEnabled: false,
};

let cached: { flags: FeatureFlags; expiry: number } | undefined;

/** Never fails. The service is asked once a minute at most, also when it doesn't answer. */
export async function getFeatureFlags(): Promise<FeatureFlags> {
  const now = Date.now();
  if (cached && cached.expiry > now) return cached.flags;
  const flags = await apiRequest("/api/feature-flags", {}, "", 2, 500).catch(() => FALLBACK);
  cached = { flags, expiry: now + FEATURE_FLAGS_TTL_MS };
  return flags;
}
