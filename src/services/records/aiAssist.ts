import type { AiHelperPrefs, AiToneId } from "./aiHelperPrefs";

/** A passage is written anew, goes on, or is explained. */
export type AiAssistMode = "rewrite" | "continue" | "explain";

export type AiActionId =
  | "improve"
  | "fix-grammar"
  | "shorten"
  | "expand"
  | "improve-flow"
  | "remove-repetition"
  | "clarify"
  | "simplify"
  | "persuade"
  | "strengthen-opening"
  | "improve-dialogue"
  | "change-pov"
  | "continue"
  | "explain";

/** What the writing helper is asked. What there is nothing to say of is left out. */
export interface AiAssistRequest
  extends Pick<AiHelperPrefs, "strength" | "profile" | "preserveVoice"> {
  mode: AiAssistMode;
  text: string;
  /** Whole paragraphs around the text. */
  contextBefore?: string;
  contextAfter?: string;
  action: AiActionId;
  tone?: AiToneId;
  customInstruction?: string;
}

/** What the service has answered. Its own `mode` says which of the texts are there for sure. */
export interface AiAssistResult {
  mode?: string;
  /** The passage, written anew. */
  suggestion?: string;
  /** Ways in which the text could go on. */
  suggestions?: readonly string[];
  explanation?: string;
}
