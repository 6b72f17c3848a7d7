/*
 * Turns an unchecked request into two messages for the model: a system message with role and
 * rules, and a user message with context, passage and task. Choices pass through the tables by way
 * of tell, while free text passes through textOf; what is missing or unknown drops out instead of
 * failing. The sentences in MODES ask for <answer> marks, which readAnswers looks for, so both
 * have to change together.
 */
import type { AiActionId, AiAssistMode } from "../../../src/services/records/aiAssist";
import type {
  AiProfileId,
  AiStrengthId,
  AiToneId,
} from "../../../src/services/records/aiHelperPrefs";
import { textOf } from "../../jsonBody";
import type { ModelMessage } from "../askModel";

/** What a model is told of each choice that the author has. */
const MODES: Record<AiAssistMode, string> = {
  rewrite:
    "Write the passage anew, whole from its first to its last word, and in as many paragraphs unless the task asks for more or fewer. Put it between <answer> and </answer>.",
  continue:
    "Write three different ways in which the text could go on after the passage, each of one to three paragraphs. Put each between <answer> and </answer>, and repeat nothing of the passage.",
  explain:
    "Tell the author in a few short sentences, and don’t write the passage anew. Put them between <answer> and </answer>.",
};

/**
 * "continue" and "explain" are modes as well: the action says what to do, the mode in which form
 * to answer. The Record type demands a sentence for each id.
 */
const ACTIONS: Record<AiActionId, string> = {
  improve: "Improve the writing.",
  "fix-grammar": "Correct grammar, spelling and punctuation, and leave all else as it is.",
  shorten: "Make the passage shorter. Everything that happens in it still happens.",
  expand: "Expand the passage with details that belong to the scene.",
  "improve-flow": "Improve the flow: let each sentence lead to the next.",
  "remove-repetition": "Remove repetition of words and of thoughts.",
  clarify: "Make clearer what is meant.",
  simplify: "Simplify the language: plain words and short sentences.",
  persuade: "Make the passage more persuasive.",
  "strengthen-opening": "Strengthen the opening, so that one wants to read on.",
  "improve-dialogue": "Improve the dialogue: let it sound spoken, and each speaker like no other.",
  "change-pov":
    "Change the point of view. If the author names none, turn the first person into the third, and the third into the first.",
  continue: "Continue the text.",
  explain: "Explain what is wrong with the passage, and how it could be mended.",
};

/**
 * The empty sentence for "none" is filtered out of the task, so no line about tone remains.
 */
const TONES: Record<AiToneId, string> = {
  none: "",
  punchy: "Give it a punchy tone: short, strong and direct.",
  gentle: "Give it a gentle tone: soft and warm.",
  clinical: "Give it a clinical tone: sober, exact and cool.",
  emotional: "Give it an emotional tone: let the feelings be felt.",
  natural: "Give it a natural tone, as people talk.",
  literary: "Give it a literary tone: rich in images and rhythm.",
};

/**
 * Each sentence becomes a line of its own, so it has to make sense without its neighbours.
 */
const STRENGTHS: Record<AiStrengthId, string> = {
  correct: "Changes may go this far: correct errors only, and keep the wording.",
  polish: "Changes may go this far: a light polish, smoother and in the same voice.",
  improve: "Changes may go this far: restructure sentences where that makes them clearer.",
  rewrite: "Changes may go this far: rewrite freely, with the same meaning.",
};

const PROFILES: Record<AiProfileId, string> = {
  editor: "You are the editor of a novelist, and look after clarity, structure and flow.",
  proofreader: "You are the proofreader of a novelist, and correct what is wrong, nothing else.",
  coach: "You are the writing coach of a novelist, who is to learn from what you do.",
  creative: "You are the creative partner of a novelist, and care for voice and atmosphere.",
};

/** The request in plain words, with the text around the passage. */
export function assistMessages(request: Record<string, unknown>): ModelMessage[] {
  // All of these are unknown values. The four choices are matched against tables; preserveVoice
  // merely has to be truthy.
  const { profile, preserveVoice, mode, action, tone, strength } = request;
  const before = textOf(request.contextBefore);
  const after = textOf(request.contextAfter);
  const wish = textOf(request.customInstruction);
  // Only the first rule can be absent, when the profile is not known; the others go out with every
  // request.
  const rules = [
    tell(PROFILES, profile),
    "You get a passage of the manuscript, and a task.",
    "Write in the language of the passage, in plain text without any markup, and with the kind of quotation marks that the manuscript has.",
    "Make no remarks before or after the answer.",
  ];
  // The order is that of the lines sent, with the form of the answer last. Action "shorten", tone
  // "none", strength "polish" and mode "rewrite", with no wish and no voice to keep, leave three
  // lines: shorten, polish, rewrite.
  const task = [
    tell(ACTIONS, action),
    tell(TONES, tone),
    tell(STRENGTHS, strength),
    preserveVoice && "Keep the author’s voice: the vocabulary, the rhythm and the formality.",
    wish && `The author asks for this above all: ${wish}`,
    tell(MODES, mode),
  ];
  // The context is labelled as background, so that the model doesn't take it for the passage.
  // Blank context loses its label too, but the passage keeps its heading even when the text is
  // blank.
  const parts = [
    before && `What stands before the passage, only for you to know:\n${before}`,
    after && `What stands after the passage, only for you to know:\n${after}`,
    `The passage:\n${textOf(request.text)}`,
    `Your task:\n${task.filter(Boolean).join("\n")}`,
  ];
  return [
    { role: "system", content: rules.filter(Boolean).join("\n") },
    { role: "user", content: parts.filter(Boolean).join("\n\n") },
  ];
}

/**
 * Compares with the table's own keys instead of indexing it: a choice such as "constructor" would
 * otherwise find something inherited. Anything that is no listed id, or no string at all, gives
 * undefined, which the callers filter out.
 */
const tell = (table: Record<string, string>, choice: unknown) =>
  Object.entries(table).find(([id]) => id === choice)?.[1];
