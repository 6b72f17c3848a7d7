/*
 * Posts e-mail and password to the service, waits out failures that may pass, then notes the
 * profile's e-mail and caches the profile. The caller receives the token along with the profile
 * and has to store it.
 */
import { pause } from "../../model/pause";
import { CACHE_TTLS, cacheKeys } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import type { UserProfile } from "../records/userProfile";
import { messageIn, parseAnswer } from "../request/answerText";
import { fetchFromService } from "../request/fetchFromService";
import { setLocalUserEmail } from "../request/localUserEmail";
import { isGatewayFailure, ServiceError } from "../request/ServiceError";
import { serviceUrl } from "../request/serviceUrl";

/**
 * Counts the repeats: at most four requests go out, with pauses of 1.5, 3 and 6 seconds between
 * them.
 */
const RETRIES = 3;
const FIRST_DELAY_MS = 1500;
const TIMEOUT_MS = 20_000;

/** Signs the author in. Fails with a message that the sign-in screen can show. */
export async function loginLocalUser(email: string, password: string): Promise<UserProfile> {
  const profile: UserProfile = JSON.parse(await requestLogin(JSON.stringify({ email, password })));
  setLocalUserEmail(profile.email);
  // The cached copy goes without the token.
  const { token: _, ...kept } = profile;
  await cacheService.set(cacheKeys.userProfile(email), kept, { ttl: CACHE_TTLS.USER_PROFILE });
  return profile;
}

export const clearAuthData = () => setLocalUserEmail(undefined);

/** Answers the service's text. Tries again when there is no answer, or one that will pass. */
async function requestLogin(body: string): Promise<string> {
  const headers = { "Content-Type": "application/json" };
  for (let left = RETRIES, wait = FIRST_DELAY_MS; ; left -= 1, wait *= 2) {
    try {
      const response = await fetchFromService(serviceUrl("/api/user/login-local"), {
        method: "POST",
        headers,
        body,
        credentials: "omit",
        signal: AbortSignal.timeout(TIMEOUT_MS),
      });
      // Read inside the `try`, so that an answer that breaks off is asked for again.
      const text = await response.text();
      if (response.ok) return text;
      const message = messageIn(parseAnswer(text)) ?? "Local login failed";
      throw new ServiceError(message, response.status);
    } catch (error) {
      // A refusal such as 401 ends the loop at once; 502 is tried again while repeats are left.
      const isFinal = error instanceof ServiceError && !isGatewayFailure(error.status);
      if (isFinal || left <= 0) throw error;
    }
    await pause(wait);
  }
}
