/*
 * Lets the author edit a draft of all preferences and hands it over when it is saved. The draft is
 * taken from the user on opening, and every field reads and writes it through one function that is
 * made per preference name. The windows for cursor effects and the writing helper work on the same
 * draft, so their changes also wait for the save here and are dropped on cancel. The personal
 * dictionary goes through its own hook instead.
 */
import { countOf } from "../../model/countOf";
import "./SettingsModal.css";
import { useState } from "react";
import { usePersonalDictionary } from "../../plugins/spelling/usePersonalDictionary";
import type { UserProfile } from "../../services/records/userProfile";
import type { UserSettingsUpdate } from "../../services/records/userSettings";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { SelectField } from "../../ui/select/SelectField";
import { AiHelperModal } from "./AiHelperModal";
import { CursorEffectsModal } from "./CursorEffectsModal";
import { OpeningField } from "./fields/OpeningField";
import { SwitchField } from "./fields/SwitchField";
import { WorldMapBackgroundField } from "./fields/WorldMapBackgroundField";
import { PersonalDictionaryModal } from "./PersonalDictionaryModal";
import { arePreferencesEqual, type ControlOf, preferencesOf } from "./preferencesOf";

interface SettingsModalProps {
  /**
   * The saved state: the draft starts from it and is compared with it to tell whether there is
   * something to save.
   */
  user: UserProfile;
  onClose: () => void;
  /** Takes all preferences, changed or not. The dialog closes at once, however that goes. */
  onSave: (settings: UserSettingsUpdate) => void;
}

/**
 * The values go into the preferences as they stand, and the labels are just for reading. A changed
 * value would no longer match what was saved before.
 */
const LENSES = [
  { value: "global", label: "Global / General Audience" },
  { value: "us", label: "US English" },
  { value: "uk", label: "UK English" },
];

const LANGUAGES = [
  { value: "en-US", label: "US English" },
  { value: "en-GB", label: "UK English" },
];

const THEMES = [
  { value: "default", label: "Royal Blue" },
  { value: "dark", label: "Dark (OLED-style)" },
  { value: "light", label: "Light (paper)" },
];

/** What the author likes. Nothing is changed until it is saved, except the personal dictionary. */
export function SettingsModal({ user, onClose, onSave }: SettingsModalProps) {
  // Taken once, on the first render. A user that changes while the dialog is open does not
  // overwrite the draft, but does count in the comparison for the save button.
  const [preferences, setPreferences] = useState(() => preferencesOf(user));
  // Pairs the value of one preference with its setter in the shape that the fields take as props.
  // Spreading `control("language")` into a field, for example, ties that field to the language in
  // the draft.
  const control: ControlOf = (name) => ({
    value: preferences[name],
    // Builds on the latest draft and not on the one of this render, so two changes in a row to
    // different preferences are both kept.
    onChange: (value) => setPreferences((before) => ({ ...before, [name]: value })),
  });
  // Undefined while no section is open. One value for all three means that two can't be open at
  // once.
  const [section, setSection] = useState<"dictionary" | "effects" | "helper">();
  const closeSection = () => setSection(undefined);
  // The same hook serves the dictionary's own window, and here just the number of words is needed
  // for the summary.
  const wordCount = usePersonalDictionary().words.length;
  const { cursorEffectsEnabled, cursorEffectStyle, aiHelperPrefs } = preferences;

  // Saving is possible while the draft differs from the user's preferences, so changing a value
  // and then changing it back disables the button again. The switch for writing intelligence is
  // shown to users who may edit, but its value is part of the draft either way. The sections are
  // rendered beside the main dialog, not in place of it, so the draft outlives their closing.
  return (
    <>
      <Dialog
        title="Preferences"
        className="preferences"
        closeLabel={null}
        closesOnEscape={false}
        onClose={onClose}
        actions={
          <>
            <Button variant="ghost" onClick={onClose}>
              Cancel
            </Button>
            <Button
              variant="filled"
              disabled={arePreferencesEqual(preferences, preferencesOf(user))}
              onClick={() => {
                // The draft is handed over first, as closing may take this component and its state
                // away.
                onSave(preferences);
                onClose();
              }}
            >
              Save Preferences
            </Button>
          </>
        }
      >
        <div className="preferences__columns">
          <div>
            <SelectField
              label="Sensitivity Lens"
              hint="Sets how the Sensitivity Meter analyses your work. Changing this requires re-running sensitivity analysis."
              options={LENSES}
              {...control("sensitivityLens")}
            />
            <SelectField
              label="Language"
              hint="Sets the preferred language for AI analysis, feedback, and spell checking."
              options={LANGUAGES}
              {...control("language")}
            />
            <OpeningField
              label="Personal Dictionary"
              hint="Words you've added to your personal dictionary. Opens a dedicated window for adding, removing, or clearing words."
              action="Manage words…"
              summary={countOf(wordCount, "word")}
              onOpen={() => setSection("dictionary")}
            />
            <SelectField
              label="Display Theme"
              hint="Royal Blue matches the original look. Dark uses a near-black background. Light uses a warm cream tone with darker text."
              options={THEMES}
              {...control("displayTheme")}
            />
          </div>
          <div>
            <WorldMapBackgroundField {...control("worldMapBackground")} />
            {user.editingEnabled && (
              <SwitchField
                label="Writing Intelligence"
                hint="Tracks typing speed, pauses, corrections and mood while you write. Data is stored privately in your account and powers personalised insights."
                {...control("writingIntelligenceEnabled")}
              />
            )}
            <OpeningField
              label="Cursor Typing Effects"
              hint="Visual animation around the cursor when typing. Opens a dedicated window for on/off, style, speed, size, and cursor shape."
              action="Manage effects…"
              summary={cursorEffectsEnabled ? `On · ${capitalise(cursorEffectStyle)}` : "Off"}
              onOpen={() => setSection("effects")}
            />
            <OpeningField
              label="AI Writing Helper"
              hint="Contextual rewriting, pause-triggered suggestions and writing profiles. Opens a dedicated window for on/off, cadence and defaults."
              action="Manage helper…"
              summary={aiHelperPrefs.enabled ? "On" : "Off"}
              onOpen={() => setSection("helper")}
            />
          </div>
        </div>
      </Dialog>
      {section === "dictionary" && <PersonalDictionaryModal onClose={closeSection} />}
      {section === "effects" && <CursorEffectsModal control={control} onClose={closeSection} />}
      {section === "helper" && (
        <AiHelperModal
          prefs={aiHelperPrefs}
          setPrefs={control("aiHelperPrefs").onChange}
          onClose={closeSection}
        />
      )}
    </>
  );
}

/**
 * Makes "On · Ink" from "ink" in the summary. The rest of the word is left as it is, and an empty
 * word stays empty.
 */
const capitalise = (word: string) => word.charAt(0).toUpperCase() + word.slice(1);
