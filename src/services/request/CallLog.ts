/*
 * Writes the log of one attempt at a service call. `apiRequest` makes a new instance for each try,
 * so the id and the start time tell one attempt from the next, and calls the method that fits the
 * outcome. A failing attempt can call two of them: one when its response is judged, another when
 * the loop decides whether to go on. Messages go to the logger's levels, while `#record` hands
 * over a summary of the finished call.
 */
import { logger } from "../logger";
import { timedId } from "../timedId";

interface CallStart {
  endpoint: string;
  method: string;
  url: string;
  /** Characters. */
  requestSize: number;
  /**
   * A form gives true here and a `requestSize` of 0, because only text is measured.
   */
  hasBody: boolean;
  /**
   * Attempts left after this one: a call with 3 retries logs 3, 2, 1 and 0.
   */
  retries: number;
}

/** Tells the log how one attempt of a service call goes. */
export class CallLog {
  readonly #call: CallStart;
  readonly #requestId = timedId("req");
  readonly #startTime = Date.now();

  constructor(call: CallStart) {
    this.#call = call;
    const { endpoint, method, url, retries, hasBody } = call;
    const requestId = this.#requestId;
    logger.debug("API request initiated", { endpoint, method, requestId, retries, hasBody });
    logger.debug("Making fetch request", { url, method, requestId });
  }

  succeeded(status: number, responseSize: number) {
    logger.debug("API request successful", { ...this.#context(), status, responseSize });
    this.#record({ status, responseSize, success: true });
  }

  /**
   * Only writes the message; `apiRequest` has called `triggerAuthErrorOnce` before it comes here.
   */
  unauthorized() {
    const { endpoint, method } = this.#call;
    if (method === "GET" && endpoint === "/api/users/me") {
      logger.info("Authentication check returned 401; triggering logout", this.#context());
    } else {
      logger.warn("Authentication error (401), triggering logout", this.#context());
    }
  }

  refused(response: Response, message: string, body: unknown) {
    const { endpoint, method } = this.#call;
    const { status } = response;
    logger.warn("API client error (4xx)", { endpoint, status, message });
    // A plain text ends here, but `null` goes on, since its type is "object" too.
    if (typeof body !== "object") return;
    const requestId = response.headers.get("x-request-id");
    logger.warn("API 4xx full response body", { endpoint, method, status, requestId, body });
  }

  /**
   * Used only while retries are left; a 503 at the last attempt goes to `failed`.
   */
  unavailable(status: number) {
    const { retries } = this.#call;
    const context = { ...this.#context(), status, retries };
    logger.warn("API request failed with 503, retrying", context);
  }

  failed(status: number, message: string, responseSize: number) {
    const { endpoint, retries } = this.#call;
    logger.debug("Error reached retry logic:", { endpoint, status, retries, message });
    logger.error("API request failed", { ...this.#context(), status, error: message });
    this.#record({ status, responseSize, success: false, error: message });
  }

  /**
   * The status can be 200 here: the headers came, but reading the body failed. Invalid JSON
   * doesn't lead here, because `parseAnswer` then gives the text back.
   */
  unreadable(status: number, error: unknown) {
    const context = { ...this.#context(), status, error: messageOf(error, "Unknown parse error") };
    logger.error("Failed to handle API response", context);
    const message = messageOf(error, "Parse error");
    this.#record({ status, responseSize: 0, success: false, error: message });
  }

  aborted() {
    const { endpoint, method } = this.#call;
    logger.debug("API request aborted", { endpoint, method, requestId: this.#requestId });
  }

  notRetried(status: number, message: string) {
    const { endpoint } = this.#call;
    logger.debug("4xx error in outer catch, not retrying:", { endpoint, status, message });
  }

  retrying(error: unknown) {
    const { retries } = this.#call;
    const context = { ...this.#context(), error: messageOf(error, "Unknown error"), retries };
    logger.warn("API request failed, retrying", context);
  }

  /**
   * There is only an error at hand and no response, so the record gets status 0 and size 0.
   */
  gaveUp(error: unknown) {
    const context = { ...this.#context(), error: messageOf(error, "Unknown error") };
    logger.error("API request failed after all retries", context);
    const message = messageOf(error, "Network error");
    this.#record({ status: 0, responseSize: 0, success: false, error: message });
  }

  #context() {
    const { endpoint, method } = this.#call;
    return { endpoint, method, duration: this.#duration(), requestId: this.#requestId };
  }

  #duration = () => Date.now() - this.#startTime;

  #record(outcome: { status: number; responseSize: number; success: boolean; error?: string }) {
    const { endpoint, method, requestSize } = this.#call;
    logger.logApiCall({
      endpoint,
      method,
      duration: this.#duration(),
      requestSize,
      userAgent: globalThis.navigator?.userAgent ?? "",
      timestamp: new Date().toISOString(),
      ...outcome,
    });
  }
}

/**
 * `||` lets an Error with an empty message take the fallback as well.
 */
const messageOf = (error: unknown, fallback: string) =>
  (error instanceof Error && error.message) || fallback;
