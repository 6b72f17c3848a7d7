import { pause } from "../../model/pause";
import type { UserEmail } from "../records/userProfile";
import type { AnswerTo, MethodOf, PathParams, SentTo, ServicePath } from "../serviceRequests";
import { messageIn, parseAnswer } from "./answerText";
import { CallLog } from "./CallLog";
import { credentialHeaders } from "./credentialHeaders";
import { fetchFromService } from "./fetchFromService";
import { fillPath } from "./fillPath";
import { getLocalUserEmail } from "./localUserEmail";
import { isGatewayFailure, isRefusal, ServiceError } from "./ServiceError";
import { serviceUrl } from "./serviceUrl";
import { triggerAuthErrorOnce } from "./signOutHook";

export type ApiRequestOptions<Path extends string, Method extends string> = {
  /** "GET" by default. */
  method?: Method;
  params?: PathParams<Path>;
  /** A form or a text is sent as it is, a record as JSON. */
  body?: unknown;
  cache?: RequestCache;
  // What the request needs can't be left out, and what it doesn't take can't be sent.
} & (PathParams<Path> extends [] ? unknown : { params: PathParams<Path> }) &
  (SentTo<Path, Method> extends [infer Body] ? { body: Body } : { body?: undefined });

/**
 * Asks the service and answers what it says: the parsed JSON, or a text. That it is what `ServiceRequests`
 * tells is the service's promise and not checked here. Network failures and server errors are tried again
 * `retries` times, first after `delay` milliseconds and then after twice the time before; a refusal (4xx)
 * never is.
 */
export async function apiRequest<
  Path extends ServicePath,
  Method extends MethodOf<Path> = MethodOf<Path> & "GET",
>(
  path: Path,
  options?: ApiRequestOptions<Path, Method>,
  token = "",
  retries = 3,
  delay = 1000,
  userEmail?: UserEmail,
  signal?: AbortSignal,
): Promise<AnswerTo<Path, Method>> {
  const { method = "GET", params, body, cache } = options ?? {};
  const sent = body === undefined || isSentAsIs(body) ? body : JSON.stringify(body);
  const isText = typeof sent === "string";
  const headers = {
    ...credentialHeaders(token, userEmail || getLocalUserEmail()),
    ...(isText && { "Content-Type": "application/json" }),
  };
  const request: RequestInit = { method, headers, body: sent, cache, signal, credentials: "omit" };
  const endpoint = fillPath(path, params);
  const url = serviceUrl(path, params);
  const size = { hasBody: sent !== undefined, requestSize: isText ? sent.length : 0 };

  for (let left = retries, wait = delay; ; left -= 1, wait *= 2) {
    const log = new CallLog({ endpoint, method, url, ...size, retries: left });
    try {
      const response = await fetchFromService(url, request);
      const { text, content } = await readAnswer(response, log, signal);
      if (response.ok) {
        log.succeeded(response.status, text.length);
        return content as AnswerTo<Path, Method>;
      }
      if (response.status === 401) triggerAuthErrorOnce(token);
      if (response.status !== 503 || left <= 0) throw reportFailure(response, text, content, log);
      log.unavailable(response.status);
    } catch (error) {
      if (signal?.aborted) {
        log.aborted();
        throw error;
      }
      if (isRefusal(error)) {
        log.notRetried(error.status, error.message);
        throw error;
      }
      if (left <= 0) {
        log.gaveUp(error);
        throw error;
      }
      log.retrying(error);
    }
    await pause(wait);
  }
}

const isSentAsIs = (body: unknown): body is string | FormData =>
  typeof body === "string" || body instanceof FormData;

async function readAnswer(response: Response, log: CallLog, signal?: AbortSignal) {
  try {
    const text = await response.text();
    const isJson = response.headers.get("Content-Type")?.includes("application/json");
    return { text, content: isJson ? parseAnswer(text) : text };
  } catch (error) {
    if (!signal?.aborted) log.unreadable(response.status, error);
    throw error;
  }
}

function reportFailure(response: Response, text: string, content: unknown, log: CallLog) {
  const { status, statusText } = response;
  if (status === 401) {
    log.unauthorized();
    return new ServiceError("Authentication failed. Please sign in again.", status);
  }
  const message = messageIn(content) || statusText || fallbackMessage(status);
  if (status >= 400 && status < 500) log.refused(response, message, content);
  else log.failed(status, message, text.length);
  return new ServiceError(`API Error: ${message}`, status);
}

const fallbackMessage = (status: number) =>
  isGatewayFailure(status)
    ? "Gateway timeout from server. Analysis may still be running; please check status shortly."
    : `Request failed with status ${status}`;
