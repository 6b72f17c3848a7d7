/** What the service has answered. Its own `mode` says which of the texts are there for sure. */
export interface AiAssistResult {
  mode?: string;
  /** The passage, written anew. */
  suggestion?: string;
  /** Ways in which the text could go on. */
  suggestions?: readonly string[];
  explanation?: string;
}

/** Null for an answer of which nothing can be made. */
export function validateAiAssistResult(raw: unknown): AiAssistResult | null {
  if (typeof raw !== "object" || raw === null) return null;
  const { mode, suggestion, suggestions, explanation }: Record<string, unknown> = { ...raw };
  const isUsable = () => {
    switch (mode) {
      case "continue":
        return Array.isArray(suggestions) && suggestions.length > 0 && suggestions.every(isWritten);
      case "explain":
        return isWritten(explanation);
      default:
        return isWritten(suggestion);
    }
  };
  return isUsable() ? (raw as AiAssistResult) : null;
}

const isWritten = (text: unknown) => typeof text === "string" && text.trim() !== "";
