import type { Credentials } from "../records/userProfile";
import { credentialHeaders } from "./credentialHeaders";
import { fetchFromService } from "./fetchFromService";

interface Download {
  /** Comes from `serviceUrl`. */
  url: string;
  author: Credentials;
  /** Whether the page's cookies for the service go along. */
  withCookies?: boolean;
  /** What the service calls the file that the page has: where it has no other, the status is 304. */
  knownEtag?: string;
  /** Stands before the status text when the service refuses. */
  failure: string;
}

/** Fetches a file in a request of its own: once, and without signing the author out. */
export async function download({ url, author, withCookies, knownEtag, failure }: Download) {
  const response = await fetchFromService(url, {
    headers: {
      ...credentialHeaders(...author),
      ...(knownEtag && { "If-None-Match": knownEtag }),
    },
    credentials: withCookies ? "include" : "omit",
  });
  if (!response.ok && response.status !== 304)
    throw new Error(`${failure}: ${response.statusText}`);
  return response;
}

/** The name that the service gives a file, or undefined. */
export function fileNameOf({ headers }: Response): string | undefined {
  const disposition = headers.get("Content-Disposition") ?? "";
  // Only the encoded form can hold letters beyond Latin-1.
  const encoded = /filename\*=UTF-8''([^;]+)/i.exec(disposition)?.[1];
  return (encoded && decode(encoded)) || /filename="([^"]+)"/.exec(disposition)?.[1];
}

function decode(encoded: string): string | undefined {
  try {
    return decodeURIComponent(encoded.trim());
  } catch {
    return undefined;
  }
}
