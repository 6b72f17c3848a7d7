/** What the author is told about a failure: its own sentence, if it has one. */
export const failureText = (failure: unknown, fallback: string) =>
  (failure instanceof Error && failure.message.replace(/^API Error: /, "")) || fallback;
