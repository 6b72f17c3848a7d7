/*
 * Lays out the fields in which the author says what is to be done. Their values come from
 * useAssistChoices and go back through its two functions: the text, the action and the instruction
 * through choose, the tone, strength, profile and voice through savePrefs. The only state kept
 * here is whether the further actions are unfolded.
 */
import { type KeyboardEvent, useState } from "react";
import type { AiActionId } from "../../../services/records/aiAssist";
import { Checkbox } from "../../../ui/Checkbox";
import { SelectField } from "../../../ui/select/SelectField";
import { TextArea, TextField } from "../../../ui/TextField";
import { Tooltip } from "../../../ui/Tooltip";
import {
  AI_PROFILES,
  AI_STRENGTHS,
  AI_TONES,
  actionsForText,
  PROFILE_DEFAULTS,
} from "../assist/aiHelperOptions";
import { Chip } from "./Chip";
import type { useAssistChoices } from "./useAssistChoices";

/**
 * It extends what the hook returns, so the panel can spread its choices in as they are.
 */
interface AssistControlsProps extends ReturnType<typeof useAssistChoices> {
  /** Null when the author has to give a text. */
  targetText: string | null;
  onGenerate: () => void;
}

/** What the author wants to be done, and how. */
export function AssistControls(props: AssistControlsProps) {
  const { choices, choose, savePrefs, targetText, onGenerate } = props;
  // A strength or profile that is not in its list finds no entry below and gives an undefined
  // hint, not an error.
  const { tone, strength, profile } = choices;
  // Only the instruction field uses this; in the text area Enter still begins a new line.
  const generateOnEnter = (event: KeyboardEvent) => {
    // With an input method, as for Japanese, Enter may just confirm the word being composed and
    // must not start a request. React's own event has no isComposing, hence the native one.
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    event.preventDefault();
    onGenerate();
  };
  // Only null brings up the text area. Choosing a profile saves it in one step with its entry in
  // PROFILE_DEFAULTS, which replaces those settings as they were before; a setting picked
  // afterwards changes just its own field.
  return (
    <>
      {targetText === null && (
        <TextArea
          label="Text to work on"
          // Else the author would write it into the manuscript.
          autoFocus
          rows={4}
          placeholder="Type or paste the text you want help with…"
          value={choices.freeText}
          onChange={({ target }) => choose({ freeText: target.value })}
        />
      )}
      <ActionChips
        text={targetText ?? choices.freeText}
        action={choices.action}
        onChoose={(action) => choose({ action })}
      />
      <fieldset>
        <legend>Tone</legend>
        <div className="ai-chips">
          {AI_TONES.map(({ value, label }) => (
            <Chip key={value} active={value === tone} onClick={() => savePrefs({ tone: value })}>
              {label}
            </Chip>
          ))}
        </div>
      </fieldset>
      <div className="ai-panel__selectors">
        <Tooltip content={AI_STRENGTHS.find(({ value }) => value === strength)?.hint}>
          <div>
            <SelectField
              label="Strength"
              options={AI_STRENGTHS}
              value={strength}
              onChange={(chosen) => savePrefs({ strength: chosen })}
            />
          </div>
        </Tooltip>
        <Tooltip content={AI_PROFILES.find(({ value }) => value === profile)?.hint}>
          <div>
            <SelectField
              label="Profile"
              options={AI_PROFILES}
              value={profile}
              onChange={(chosen) => savePrefs({ profile: chosen, ...PROFILE_DEFAULTS[chosen] })}
            />
          </div>
        </Tooltip>
      </div>
      <Checkbox
        label="Preserve voice"
        checked={choices.preserveVoice}
        onChange={(preserveVoice) => savePrefs({ preserveVoice })}
      />
      <TextField
        aria-label="Instruction"
        placeholder="Optional: e.g. 'keep my style, remove repetition'"
        value={choices.instruction}
        onChange={({ target }) => choose({ instruction: target.value })}
        onKeyDown={generateOnEnter}
      />
    </>
  );
}

interface ActionChipsProps {
  text: string;
  action: AiActionId;
  onChoose: (action: AiActionId) => void;
}

/**
 * The main actions stay in view, and the others follow them only while More is pressed.
 */
function ActionChips({ text, action, onChoose }: ActionChipsProps) {
  const [isMoreOpen, setMoreOpen] = useState(false);
  // Worked out in each render, so the actions can change while the author is typing a text.
  const actions = actionsForText(text);
  // Both groups are made by this one function, so a further action behaves just like a main one.
  const toChip = ({ id, label }: (typeof actions)[number]) => (
    <Chip
      key={id}
      active={id === action}
      onClick={() => {
        onChoose(id);
        // Choosing a main action folds the others away too.
        setMoreOpen(false);
      }}
    >
      {label}
    </Chip>
  );
  return (
    <div className="ai-chips">
      {actions.filter(({ isMain }) => isMain).map(toChip)}
      <Chip active={isMoreOpen} onClick={() => setMoreOpen(!isMoreOpen)}>
        More ▾
      </Chip>
      {isMoreOpen && actions.filter(({ isMain }) => !isMain).map(toChip)}
    </div>
  );
}
