import { settings } from "../../model/settings";
import type { PathParams, ServicePath } from "../serviceRequests";
import { fillPath } from "./fillPath";

/** The full address of a path: at the service that the shell runs, else at the one that is set. */
export function serviceUrl<Path extends ServicePath>(
  path: Path,
  params?: PathParams<Path>,
): string {
  const own = typeof window === "undefined" ? undefined : window.QUILLDESK_SERVICE_URL;
  return (own ?? settings.apiBaseUrl) + fillPath(path, params);
}
