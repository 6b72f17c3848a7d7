/** No answer has come. A browser's own words for that help no author. */
export class ServiceUnreachable extends Error {
  constructor(options: ErrorOptions) {
    super("The manuscript service can't be reached.", options);
  }
}

/** One request, as `fetch` makes it. `url` comes from `serviceUrl`. */
export async function fetchFromService(url: string, request: RequestInit): Promise<Response> {
  try {
    return await fetch(url, request);
  } catch (cause) {
    if (cause instanceof DOMException && cause.name === "AbortError") throw cause;
    throw new ServiceUnreachable({ cause });
  }
}
