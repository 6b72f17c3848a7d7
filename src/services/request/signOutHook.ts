import { logger } from "../logger";

/** Several calls are refused at once when a session ends. */
const AUTH_ERROR_CALLBACK_COOLDOWN_MS = 5000;

/** Their last requests may come too late, when the author has signed in anew. */
const endedTokens = new Set<string>();
let callback: (() => void) | undefined;
let lastRun = 0;

/** What happens when the service no longer knows the session. There is one callback: the latest. */
export function setAuthErrorCallback(onAuthError: () => void) {
  callback = onAuthError;
}

export const noteEndedToken = (token: string) => endedTokens.add(token);

/** `token` is the one that the service has refused. */
export function triggerAuthErrorOnce(token = "") {
  if (!callback || endedTokens.has(token)) return;
  const now = Date.now();
  if (now - lastRun < AUTH_ERROR_CALLBACK_COOLDOWN_MS) {
    logger.debug("Auth error callback suppressed during cooldown", {
      cooldownMs: AUTH_ERROR_CALLBACK_COOLDOWN_MS,
    });
    return;
  }
  lastRun = now;
  // On its own, so that the failed call reports its own failure and not one of the callback.
  queueMicrotask(callback);
}
