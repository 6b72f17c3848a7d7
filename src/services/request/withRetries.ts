import type { UserEmail } from "../records/userProfile";
import type { MethodOf, ServicePath } from "../serviceRequests";
import { type ApiRequestOptions, apiRequest } from "./apiRequest";

/** `apiRequest` for a group of requests that are all tried again like this. */
export const withRetries =
  (retries: number, delay: number) =>
  <Path extends ServicePath, Method extends MethodOf<Path> = MethodOf<Path> & "GET">(
    path: Path,
    options: ApiRequestOptions<Path, Method>,
    token: string,
    userEmail?: UserEmail,
  ) =>
    apiRequest(path, options, token, retries, delay, userEmail);
