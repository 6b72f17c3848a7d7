/** What the author is told about a failure: its own message, if it has one. */
export const failureText = (failure: unknown, fallback: string) =>
  (failure instanceof Error && failure.message) || fallback;
