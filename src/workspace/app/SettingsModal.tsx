/*
 * Lets the author pick a theme in a dialog and hands the choice back. The pick lives only in the
 * dialog until it is saved, so cancelling drops it.
 */
import { useState } from "react";
import type { UserProfile } from "../../services/records/userProfile";
import {
  DEFAULT_USER_SETTINGS,
  type UserSettingsUpdate,
} from "../../services/records/userSettings";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { SelectField } from "../../ui/select/SelectField";

interface SettingsModalProps {
  user: UserProfile;
  onClose: () => void;
  onSave: (settings: UserSettingsUpdate) => void;
}

/**
 * `value` is what gets saved and `label` is what the author reads.
 */
const THEMES = [
  { value: "default", label: "Royal Blue" },
  { value: "dark", label: "Dark (OLED-style)" },
  { value: "light", label: "Light (paper)" },
];

/** The preferences that there are so far. */
export function SettingsModal({ user, onClose, onSave }: SettingsModalProps) {
  // The user's theme is read once, on mounting; a later change of `user` does not move the
  // selection.
  const [displayTheme, setDisplayTheme] = useState(
    user.displayTheme ?? DEFAULT_USER_SETTINGS.displayTheme,
  );
  // Later spreads win: with "light" in the profile and "dark" picked, "dark" is saved, and
  // settings that the profile lacks come from the defaults. The dialog closes without waiting for
  // the outcome.
  const save = () => {
    onSave({ ...DEFAULT_USER_SETTINGS, ...user, displayTheme });
    onClose();
  };
  return (
    <Dialog
      title="Preferences"
      closeLabel={null}
      onClose={onClose}
      actions={
        <>
          <Button variant="ghost" onClick={onClose}>
            Cancel
          </Button>
          <Button variant="filled" onClick={save}>
            Save Preferences
          </Button>
        </>
      }
    >
      <SelectField
        label="Display Theme"
        options={THEMES}
        value={displayTheme}
        onChange={setDisplayTheme}
      />
    </Dialog>
  );
}
