import type { Credentials } from "../records/userProfile";
import type { AnswerTo, MethodOf, PathParams, SentTo, ServicePath } from "../serviceRequests";
import { type ApiRequestOptions, apiRequest } from "./apiRequest";

interface Handling {
  cache?: RequestCache;
  signal?: AbortSignal;
}

/**
 * Makes functions of the names in `ServiceRequests`, which all try again like this. The one of
 * "PATCH /api/goals/:goalId" takes the goal's id, the body, and who asks: a token and an e-mail.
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
    // Where there is no body, the token comes next, which is a text.
    const body = typeof rest[0] === "object" ? rest.shift() : undefined;
    const [token, userEmail] = rest as Credentials;
    const options = { method, params, body, cache } as ApiRequestOptions<Path, Method>;
    return apiRequest(path, options, token, retries, delay, userEmail, signal);
  };
