import { closeHistory } from "prosemirror-history";
import type { EditorState, Transaction } from "prosemirror-state";
import { AddMarkStep, ReplaceStep, type Step } from "prosemirror-transform";
import { isPreview } from "./ComposingView";
import { isTyped } from "./typeText";

/** The space behind it has been typed as well. */
const SENTENCE_END = /[.!?…]["'”’»)]*\s+$/;

/**
 * To be called for each transaction before `state` takes it: a change that does not go on with the letters
 * typed or deleted before it, and a new sentence, are undone by themselves.
 */
export function separateUndoStep(transaction: Transaction, { selection }: EditorState): void {
  // Input methods and the rulers say by themselves what belongs together.
  if (!transaction.docChanged || isPreview(transaction) || transaction.getMeta("composition"))
    return;
  const isWriting = transaction.steps.every((step) => isOfOneLetter(step, isTyped(transaction)));
  // The history joins changes of about the same time, so that nothing joins this one but what belongs to it:
  // behind a change of the time 0, that would be a step as well.
  if (!isWriting) closeHistory(transaction).setTime(1);
  else if (SENTENCE_END.test(selection.$from.nodeBefore?.text ?? "")) closeHistory(transaction);
}

/** An input method types several letters at once. Where changes are tracked, a deleted letter is only marked. */
const isOfOneLetter = (step: Step, isTyped: boolean): boolean =>
  (step instanceof AddMarkStep ||
    (step instanceof ReplaceStep && (isTyped || step.slice.size <= 1))) &&
  step.to - step.from <= 1;
