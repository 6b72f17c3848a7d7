/** The service has answered, and not with what was asked for. */
export class ServiceError extends Error {
  override name = "ServiceError";
  /** The HTTP status. */
  readonly status: number;

  constructor(message: string, status: number) {
    super(message);
    this.status = status;
  }
}

/** The service has understood the request and will not do it: asking again is of no use. */
export const isRefusal = (error: unknown): error is ServiceError =>
  error instanceof ServiceError && error.status >= 400 && error.status < 500;

/** Something between page and service gave up waiting; the service may well be at work. */
export const isGatewayFailure = (status: number) => [502, 503, 504].includes(status);
