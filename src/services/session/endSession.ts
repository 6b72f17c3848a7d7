import { credentialHeaders } from "../request/credentialHeaders";
import { fetchFromService } from "../request/fetchFromService";
import { serviceUrl } from "../request/serviceUrl";
import { noteEndedToken } from "../request/signOutHook";

/** Lets the token open nothing any more, once `lastWords` are stored. Never fails. */
export async function endSession(token: string, lastWords: Promise<void>): Promise<void> {
  // Other services end their sessions themselves.
  if (!window.QUILLDESK_SERVICE_URL) return;
  noteEndedToken(token);
  await lastWords;
  const request = { method: "POST", headers: credentialHeaders(token) };
  await fetchFromService(serviceUrl("/api/user/logout"), request).catch(() => {});
}
