/*
 * Connects the settings dialog to the session: it shows the session's user and passes what is
 * saved to saveSettings.
 */
import { SettingsModal } from "../../preferences/SettingsModal";
import { saveSettings } from "../saving/saveSettings";
import type { ScreenDialogProps } from "../screenParts";

export const ScreenPreferences = ({ session, onClose }: ScreenDialogProps) => (
  <SettingsModal
    user={session.user}
    onClose={onClose}
    onSave={(settings) => saveSettings(settings, session)}
  />
);
