/** What the author is told about a failure: its own sentence, if it has one. */
export const failureText = (failure: unknown, fallback: string) =>
  (failure instanceof Error && failure.message.replace(/^API Error: /, "")) || fallback;

/** The same with the name of the book or file that it happened to, unless the sentence has it. */
export function namedFailureText(name: string, failure: unknown, fallback: string): string {
  const text = failureText(failure, fallback);
  return !name || text.includes(name) ? text : `“${name}”: ${text}`;
}
