import { settings } from "../../model/settings";

/** The full address of a path: at the service that the shell runs, else at the one that is set. */
export function serviceUrl(path: string): string {
  const own = typeof window === "undefined" ? undefined : window.QUILLDESK_SERVICE_URL;
  return (own ?? settings.apiBaseUrl) + path;
}
