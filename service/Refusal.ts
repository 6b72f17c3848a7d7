import type { ContentfulStatusCode } from "hono/utils/http-status";

/** A request that can't be answered, with the sentence that the author reads. */
export class Refusal extends Error {
  readonly status: ContentfulStatusCode;

  constructor(status: ContentfulStatusCode, message: string, options?: ErrorOptions) {
    super(message, options);
    this.status = status;
  }
}
