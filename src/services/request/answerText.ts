import { isRecord } from "../../model/isRecord";

/** The answer that a text holds as JSON, else the text itself. */
export function parseAnswer(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** What the service says about a failure, if it does. */
export const messageIn = (answer: unknown): string | undefined =>
  isRecord(answer) && answer.message ? String(answer.message) : undefined;
