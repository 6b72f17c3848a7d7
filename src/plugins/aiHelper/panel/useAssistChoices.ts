import { useEffect, useRef, useState } from "react";
import { updateAiHelperPrefs } from "../../../services/endpoints/account";
import { logger } from "../../../services/logger";
import type { AiActionId } from "../../../services/records/aiAssist";
import type { AiHelperPrefs } from "../../../services/records/aiHelperPrefs";
import type { UserEmail } from "../../../services/records/userProfile";
import { useAnalysisData } from "../../analysis/AnalysisData";
import { getAiHelperPrefs, saveAiHelperPrefs } from "../assist/aiHelperPrefs";

/** Milliseconds after the last change, so that trying out tones sends one request. */
const PUSH_DELAY_MS = 1500;

/** The preferences that the panel shows. */
type ShownPrefs = Pick<AiHelperPrefs, "tone" | "strength" | "profile" | "preserveVoice">;

/** What the author wants of the helper. */
export interface AssistChoices extends ShownPrefs {
  action: AiActionId;
  instruction: string;
  /** What to work on when the panel was opened for no passage. */
  freeText: string;
}

/** The preferences among the choices are kept, here and with the service. */
export function useAssistChoices() {
  const { token, userEmail } = useAnalysisData();
  const [choices, setChoices] = useState(startingChoices);
  const timer = useRef(0);
  useEffect(() => () => clearTimeout(timer.current), []);

  const choose = (change: Partial<Omit<AssistChoices, keyof ShownPrefs>>) =>
    setChoices((before) => ({ ...before, ...change }));
  const savePrefs = (change: Partial<ShownPrefs>) => {
    setChoices((before) => ({ ...before, ...change }));
    saveAiHelperPrefs(change);
    clearTimeout(timer.current);
    timer.current = window.setTimeout(() => push(token ?? "", userEmail), PUSH_DELAY_MS);
  };
  return { choices, choose, savePrefs };
}

function startingChoices(): AssistChoices {
  const { tone, strength, profile, preserveVoice } = getAiHelperPrefs();
  const prefs = { tone, strength, profile, preserveVoice };
  return { ...prefs, action: "improve", instruction: "", freeText: "" };
}

async function push(token: string, userEmail: UserEmail | undefined): Promise<void> {
  try {
    await updateAiHelperPrefs(getAiHelperPrefs(), token, userEmail);
  } catch (error) {
    logger.warn("AI helper prefs push failed", { error: String(error) });
  }
}
