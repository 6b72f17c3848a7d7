import type { Credentials } from "../records/userProfile";
import type { MethodOf, SentTo, ServicePath } from "../serviceRequests";
import { apiRequest } from "./apiRequest";

/** `apiRequest` for requests that are all tried again like this, by their names in `ServiceRequests`. */
export const withRetries =
  (retries: number, delay: number) =>
  <Path extends ServicePath, Method extends MethodOf<Path>>(
    name: `${Method} ${Path}`,
    sent: SentTo<Path, Method>,
    ...[token, userEmail]: Credentials
  ) => {
    const [method, path] = name.split(" ") as [Method, Path];
    return apiRequest(path, { method, ...sent }, token, retries, delay, userEmail);
  };
