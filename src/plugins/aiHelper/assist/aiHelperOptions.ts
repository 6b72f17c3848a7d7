/*
 * Holds the choices of the helper's panel as tables: the author sees the labels, and the ids and
 * values go to the service with the question. The id types come from the stored records, so a
 * value unknown there does not compile, but one left out of a list goes unnoticed.
 * `PROFILE_DEFAULTS` is stricter and needs an entry for each profile. `actionsForText` narrows the
 * actions down to those that suit a passage.
 */
import type { AiActionId, AiAssistMode } from "../../../services/records/aiAssist";
import type { AiProfileId, AiStrengthId, AiToneId } from "../../../services/records/aiHelperPrefs";

/** They open the panel. See `isShortcut`. */
export const AI_HELPER_KEYS = "Mod-Shift-a";

interface AiAction {
  id: AiActionId;
  label: string;
  /** The others wait behind "More". */
  isMain?: true;
  /**
   * The kind of answer to expect: a "rewrite" takes the place of the passage, while a "continue"
   * is put behind it.
   */
  mode: AiAssistMode;
}

/**
 * `actionsForText` keeps this order. For "The bell rung twice.", which has neither quotation marks
 * nor a word of speech, it gives 13 of the 14, without "improve-dialogue".
 */
export const AI_ACTIONS: readonly AiAction[] = [
  { id: "improve", label: "Improve writing", isMain: true, mode: "rewrite" },
  { id: "fix-grammar", label: "Fix grammar", isMain: true, mode: "rewrite" },
  { id: "shorten", label: "Make shorter", isMain: true, mode: "rewrite" },
  { id: "expand", label: "Expand", isMain: true, mode: "rewrite" },
  { id: "improve-flow", label: "Improve flow", mode: "rewrite" },
  { id: "remove-repetition", label: "Remove repetition", mode: "rewrite" },
  { id: "clarify", label: "Clarify", mode: "rewrite" },
  { id: "simplify", label: "Simplify language", mode: "rewrite" },
  { id: "persuade", label: "More persuasive", mode: "rewrite" },
  { id: "strengthen-opening", label: "Strengthen opening", mode: "rewrite" },
  { id: "improve-dialogue", label: "Improve dialogue", mode: "rewrite" },
  { id: "change-pov", label: "Change POV", mode: "rewrite" },
  { id: "continue", label: "Continue writing", mode: "continue" },
  { id: "explain", label: "Explain what's wrong", mode: "explain" },
];

/** Two quotation marks of any kind in one line, or a word that goes with speech. */
const DIALOGUE = /["“”'].*["“”']|\b(said|asked|replied)\b/;

/** Dialogue can only be improved where there is some. */
export const actionsForText = (text: string): readonly AiAction[] =>
  AI_ACTIONS.filter(({ id }) => id !== "improve-dialogue" || DIALOGUE.test(text));

/**
 * `Id` ties a list to one kind of value, so that a tone cannot slip in among the strengths.
 */
interface AiOption<Id> {
  value: Id;
  label: string;
  hint: string;
}

export const AI_TONES: readonly Omit<AiOption<AiToneId>, "hint">[] = [
  { value: "none", label: "No tone change" },
  { value: "punchy", label: "Punchy" },
  { value: "gentle", label: "Gentle" },
  { value: "clinical", label: "Clinical" },
  { value: "emotional", label: "Emotional" },
  { value: "natural", label: "Natural" },
  { value: "literary", label: "Literary" },
];

/**
 * Ordered from the least change to the most.
 */
export const AI_STRENGTHS: readonly AiOption<AiStrengthId>[] = [
  { value: "correct", label: "Correct only", hint: "Fix errors; keep wording" },
  { value: "polish", label: "Light polish", hint: "Smoother, same voice" },
  { value: "improve", label: "Improve", hint: "Restructure for clarity" },
  { value: "rewrite", label: "Rewrite freely", hint: "Big changes, same meaning" },
];

/**
 * Choosing one also sets strength and tone: "creative" brings "improve" and "natural", which the
 * author can still change afterwards.
 */
export const AI_PROFILES: readonly AiOption<AiProfileId>[] = [
  { value: "editor", label: "Editor", hint: "Clarity, structure, flow" },
  { value: "proofreader", label: "Proofreader", hint: "Corrections only" },
  { value: "coach", label: "Writing Coach", hint: "Explains + teaches" },
  { value: "creative", label: "Creative Partner", hint: "Voice, atmosphere" },
];

/** What choosing a profile chooses with it. */
export const PROFILE_DEFAULTS: Readonly<
  Record<AiProfileId, { strength: AiStrengthId; tone: AiToneId }>
> = {
  editor: { strength: "improve", tone: "none" },
  proofreader: { strength: "correct", tone: "none" },
  coach: { strength: "polish", tone: "none" },
  creative: { strength: "improve", tone: "natural" },
};
