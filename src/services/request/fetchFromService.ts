import { serviceUrl } from "./serviceUrl";

/** One request, as `fetch` makes it. A browser's own words for a service that is away help no author. */
export async function fetchFromService(path: string, request: RequestInit): Promise<Response> {
  try {
    return await fetch(serviceUrl(path), request);
  } catch (cause) {
    if (cause instanceof DOMException && cause.name === "AbortError") throw cause;
    throw new Error("The manuscript service can't be reached.", { cause });
  }
}
