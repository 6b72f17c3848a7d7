import type { UserEmail } from "../records/userProfile";

/** Stands for a session without a token of its own. */
const COOKIE_SESSION = "cookie-session";

/** The headers that tell the service who asks. */
export function credentialHeaders(token: string, userEmail?: UserEmail): Record<string, string> {
  return {
    ...(userEmail && { "x-user-email": userEmail }),
    ...(token && token !== COOKIE_SESSION && { Authorization: `Bearer ${token}` }),
  };
}
