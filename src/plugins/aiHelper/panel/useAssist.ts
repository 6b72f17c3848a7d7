/*
 * Carries a passage to the AI service and brings the answer back into the manuscript. `generate`
 * checks that the passage is unchanged, sends it with the choices and the text around it, and adds
 * the validated answer to the results; `accept` writes the shown or edited answer into the
 * document and closes the panel. The phase steers this: accepting works only in "result", and a
 * passage that has changed meanwhile leads to "stale", after which `recapture` can read it anew
 * and ask again. The latest request is held in a ref, so that a new question, closing or
 * unmounting can cancel it.
 */
import type { EditorView } from "prosemirror-view";
import { useEffect, useRef, useState } from "react";
import { failureText } from "../../../screens/failureText";
import type { AiActionId, AiAssistMode, AiAssistResult } from "../../../services/records/aiAssist";
import { useAnalysisData } from "../../analysis/AnalysisData";
import { closeAiHelper } from "../aiHelperState";
import { AI_ACTIONS } from "../assist/aiHelperOptions";
import { type AiAssistHandle, isStale, requestAiAssist } from "../assist/requestAiAssist";
import { suppressRange } from "../assist/suppressedRanges";
import { validateAiAssistResult } from "../assist/validateAiAssistResult";
import { applyReplacement, insertContinuation } from "../text/applyReplacement";
import {
  type AiAssistTarget,
  captureTarget,
  isTargetIntact,
  readContext,
} from "../text/assistTarget";
import type { AssistChoices } from "./useAssistChoices";

const MAX_RESULTS = 8;

/** An answer, and what had been asked for: the author may have chosen another action since. */
interface ShownResult extends AiAssistResult {
  askedMode: AiAssistMode;
}

interface AssistState {
  phase: "controls" | "loading" | "error" | "stale" | "result";
  errorText?: string;
  /** The id of the latest request; 0 before the first one. */
  question: number;
  /** The oldest first. */
  results: readonly ShownResult[];
  index: number;
  /** The suggestion, as the author has changed it. */
  draft: string | null;
  /** What the target says now, if that is not what it said when the panel was opened. */
  newText?: string;
}

const START: AssistState = { phase: "controls", question: 0, results: [], index: 0, draft: null };

interface AssistProps {
  view: EditorView;
  /** It moves with the text. */
  panelTarget: AiAssistTarget;
  autoRun: boolean;
  choices: AssistChoices;
}

/** Asks the service about one passage, and brings its answer into the text. */
export function useAssist({ view, panelTarget, autoRun, choices }: AssistProps) {
  const { book, token, userEmail } = useAnalysisData();
  const [state, setState] = useState(START);
  const request = useRef<AiAssistHandle>(undefined);
  // Merges into the newest state and not into the one this render saw, because answers arrive
  // after later renders.
  const update = (change: Partial<AssistState>) => setState((before) => ({ ...before, ...change }));

  // The range follows the moving target, while the text is the recaptured one if there is any;
  // with the old text, the check for changes would go on failing.
  const target = { ...panelTarget, text: state.newText ?? panelTarget.text };
  const result = state.results[state.index];
  // A draft that the author has emptied stays empty and does not fall back to the suggestion;
  // `accept` then does nothing.
  const acceptText = state.draft ?? result?.suggestion ?? "";

  const generate = async (passage = target) => {
    const text = hasText(passage) ? passage.text : choices.freeText.trim();
    if (!text || !token) return;
    if (hasText(passage) && !isTargetIntact(view, passage)) {
      update({ phase: "stale" });
      return;
    }
    request.current?.cancel();
    const { tone, instruction, strength, profile, preserveVoice, action } = choices;
    const mode = getMode(action);
    const asked = requestAiAssist(book.id, token, userEmail, {
      mode,
      text,
      ...readContext(view, passage),
      action,
      tone: tone === "none" ? undefined : tone,
      strength,
      customInstruction: instruction.trim() || undefined,
      profile,
      preserveVoice,
    });
    request.current = asked;
    update({ phase: "loading", question: asked.id, errorText: undefined, draft: null });
    try {
      const valid = validateAiAssistResult(await asked.answer);
      // Another request may have begun during the wait, and this answer must not overwrite its
      // loading phase.
      if (isStale(asked.id)) return;
      if (valid) setState((before) => addResult(before, { ...valid, askedMode: mode }));
      else
        update({ phase: "error", errorText: "The AI returned an unusable response. Try again." });
    } catch (error) {
      // Cancelling is no failure, so an aborted request puts no error on the panel.
      if (isStale(asked.id) || isAbort(error)) return;
      update({ phase: "error", errorText: failureText(error, "The request failed. Try again.") });
    }
  };

  const close = () => {
    request.current?.cancel();
    closeAiHelper(view);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the panel opens.
  useEffect(() => {
    if (autoRun) void generate();
    return () => request.current?.cancel();
  }, []);

  return {
    ...state,
    target,
    hasTarget: hasText(target),
    result,
    acceptText,
    // Takes no argument, so that an event handed over by a button cannot pass for the passage.
    generate: () => generate(),
    cancel() {
      request.current?.cancel();
      update({ phase: "controls" });
    },
    /** Any of several continuations, or what is shown. */
    accept(text = acceptText) {
      if (state.phase !== "result" || !text) return;
      if (!hasText(target)) {
        insertContinuation(view, view.state.selection.to, text);
      } else if (result?.askedMode === "continue") {
        // After "He ran" the answer "home" goes in as " home". `insertContinuation` trims only the
        // end, so this space survives.
        const space = target.text.endsWith(" ") ? "" : " ";
        insertContinuation(view, target.to, space + text);
      } else if (!applyReplacement(view, target, text).ok) {
        // Nothing was written, so the panel stays open and the results are kept.
        update({ phase: "stale" });
        return;
      }
      close();
    },
    /** Takes the target as it is now, and asks again. */
    recapture() {
      const fresh = captureTarget(view, book.id, target.from, target.to);
      if (!hasText(fresh)) {
        const errorText = "That range no longer exists — reselect the text.";
        update({ phase: "error", errorText });
        return;
      }
      update({ phase: "controls", newText: fresh.text });
      // The update above is not visible in this closure yet, so the fresh passage is handed over
      // directly.
      void generate(fresh);
    },
    dismiss() {
      if (hasText(target)) suppressRange(target, target.text);
      close();
    },
    edit: (draft: string) => update({ draft }),
    show: (index: number) => update({ index, draft: null }),
  };
}

export type Assist = ReturnType<typeof useAssist>;

/**
 * A target of nothing but spaces counts as none: `generate` then sends the free text, and `accept`
 * inserts at the selection.
 */
const hasText = ({ text }: AiAssistTarget) => text.trim() !== "";

export const getMode = (action: AiActionId): AiAssistMode =>
  AI_ACTIONS.find(({ id }) => id === action)?.mode ?? "rewrite";

/**
 * When eight results are there, a ninth pushes out the oldest and is shown at index 7.
 */
function addResult(state: AssistState, result: ShownResult): AssistState {
  const results = [...state.results, result].slice(-MAX_RESULTS);
  return { ...state, phase: "result", results, index: results.length - 1 };
}

const isAbort = (error: unknown) => error instanceof DOMException && error.name === "AbortError";
