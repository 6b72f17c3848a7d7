import type { Credentials } from "../records/userProfile";
import type { AnswerTo, MethodOf, PathParams, SentTo, ServicePath } from "../serviceRequests";
import { type ApiRequestOptions, apiRequest } from "./apiRequest";

interface Handling {
  cache?: RequestCache;
  signal?: AbortSignal;
}

/**
 * Makes functions of the names in `ServiceRequests`, which all try again like this. They take what the path
 * leaves open, the body if there is one, and who asks.
 */
export const withRetries =
  (retries: number, delay: number, { cache, signal }: Handling = {}) =>
  <Path extends ServicePath, Method extends MethodOf<Path>>(name: `${Method} ${Path}`) =>
  (
    ...given: [...PathParams<Path>, ...SentTo<Path, Method>, ...Credentials]
  ): Promise<AnswerTo<Path, Method>> => {
    const [method, path] = name.split(" ") as [Method, Path];
    const rest: unknown[] = [...given];
    const params = rest.splice(0, path.split(":").length - 1);
    // The token, which comes next otherwise, is a text.
    const body = typeof rest[0] === "object" ? rest.shift() : undefined;
    const [token, userEmail] = rest as Credentials;
    const options = { method, params, body, cache } as ApiRequestOptions<Path, Method>;
    return apiRequest(path, options, token, retries, delay, userEmail, signal);
  };
