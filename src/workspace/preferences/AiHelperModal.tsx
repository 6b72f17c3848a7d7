/*
 * Lets the author set when the writing helper offers suggestions and with which defaults it
 * rewrites. The component keeps no state: it shows the preferences it is given and answers each
 * change with a complete new record. The main switch governs the rest, which stays visible but
 * can't be used while the helper is off.
 */
import "./AiHelperModal.css";
import {
  AI_HELPER_KEYS,
  AI_PROFILES,
  AI_STRENGTHS,
  AI_TONES,
} from "../../plugins/aiHelper/assist/aiHelperOptions";
import type { AiHelperPrefs } from "../../services/records/aiHelperPrefs";
import { useFeatureFlags } from "../../services/session/useFeatureFlags";
import { Notice } from "../../ui/Notice";
import { SelectField } from "../../ui/select/SelectField";
import { describeShortcut } from "../../ui/shortcuts";
import { SliderField } from "./fields/SliderField";
import { ToggleRow } from "./fields/ToggleRow";
import { SectionDialog } from "./SectionDialog";

interface AiHelperSectionProps {
  prefs: AiHelperPrefs;
  /**
   * Takes the whole record, so a caller can store it in place of the old one without merging.
   */
  setPrefs: (prefs: AiHelperPrefs) => void;
}

interface AiHelperModalProps extends AiHelperSectionProps {
  onClose: () => void;
}

/**
 * Whatever is not about closing is passed on to the section as it came.
 */
export const AiHelperModal = ({ onClose, ...section }: AiHelperModalProps) => (
  <SectionDialog title="AI Writing Helper" onClose={onClose}>
    <AiHelperSection {...section} />
  </SectionDialog>
);

function AiHelperSection({ prefs, setPrefs }: AiHelperSectionProps) {
  // Lays the changed fields over the preferences of the current render, so a change of tone, say,
  // leaves profile and strength as they were.
  const change = (changes: Partial<AiHelperPrefs>) => setPrefs({ ...prefs, ...changes });
  // Turning the helper off changes no other preference: the values are there again when it is
  // turned on.
  const isOff = !prefs.enabled;
  // The flags can be absent, and then the notice is left out just as when no model is missing.
  const { missingModel } = useFeatureFlags() ?? {};
  // The row for automatic suggestions stands outside the inert block and so has to be disabled by
  // itself. The block takes clicks and focus from everything in it at once. The labels round to
  // what the steps can reach: 1500 ms is shown as 1.5s, because the pause moves by half seconds,
  // and 45,000 ms as 45s, because the cooldown moves by five seconds.
  return (
    <>
      {missingModel && <Notice type="info">{missingModel}</Notice>}
      <ToggleRow
        label="Enable AI Writing Helper"
        hint={`Show the ✦ assist affordance on selection and allow ${describeShortcut(AI_HELPER_KEYS)} invocation.`}
        checked={prefs.enabled}
        onChange={(enabled) => change({ enabled })}
      />
      <ToggleRow
        label="Automatic suggestions on pause"
        hint="After you pause typing, an indicator appears near the passage. Suggestions never change your text until you accept them."
        checked={prefs.autoSuggest}
        disabled={isOff}
        onChange={(autoSuggest) => change({ autoSuggest })}
      />
      <div className="helper-details" inert={isOff}>
        <SliderField
          label={`Pause threshold — ${Math.round(prefs.pauseMs / 100) / 10}s`}
          hint="How long you must pause before an automatic suggestion is offered (1–10s)."
          min={1000}
          max={10_000}
          step={500}
          value={prefs.pauseMs}
          onChange={(pauseMs) => change({ pauseMs })}
        />
        <SliderField
          label={`Suggestion cooldown — ${Math.round(prefs.cooldownMs / 1000)}s`}
          hint="Minimum time between automatic indicators (10s–5min)."
          min={10_000}
          max={300_000}
          step={5000}
          value={prefs.cooldownMs}
          onChange={(cooldownMs) => change({ cooldownMs })}
        />
        <div className="helper-details__lists">
          <SelectField
            label="Default profile"
            options={AI_PROFILES}
            value={prefs.profile}
            onChange={(profile) => change({ profile })}
          />
          <SelectField
            label="Default tone"
            options={AI_TONES}
            value={prefs.tone}
            onChange={(tone) => change({ tone })}
          />
          <SelectField
            label="Default strength"
            options={AI_STRENGTHS}
            value={prefs.strength}
            onChange={(strength) => change({ strength })}
          />
        </div>
        <ToggleRow
          label="Preserve my voice"
          hint="Bias every rewrite toward your vocabulary, rhythm and formality."
          checked={prefs.preserveVoice}
          onChange={(preserveVoice) => change({ preserveVoice })}
        />
      </div>
    </>
  );
}
