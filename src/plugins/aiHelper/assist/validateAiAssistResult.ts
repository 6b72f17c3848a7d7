/*
 * Lets an answer through only when the field that its mode calls for holds real text.
 */
import type { AiAssistResult } from "../../../services/records/aiAssist";

/** Null for an answer of which nothing can be made. */
export function validateAiAssistResult(raw: unknown): AiAssistResult | null {
  if (typeof raw !== "object" || raw === null) return null;
  const { mode, suggestion, suggestions, explanation }: Record<string, unknown> = { ...raw };
  const isUsable = () => {
    switch (mode) {
      case "continue":
        // One blank entry spoils the whole list: "He left." beside " " gives null.
        return Array.isArray(suggestions) && suggestions.length > 0 && suggestions.every(isWritten);
      case "explain":
        return isWritten(explanation);
      default:
        // A missing or unknown mode also ends here and is judged by its suggestion.
        return isWritten(suggestion);
    }
  };
  return isUsable() ? (raw as AiAssistResult) : null;
}

const isWritten = (text: unknown) => typeof text === "string" && text.trim() !== "";
