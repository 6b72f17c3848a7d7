/** The answer that a text holds as JSON, else the text itself. */
export function parseAnswer(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** What the service says about a failure, if it does. */
export function messageIn(answer: unknown): string | undefined {
  const isRecord = typeof answer === "object" && answer !== null;
  return isRecord && "message" in answer && answer.message ? String(answer.message) : undefined;
}
