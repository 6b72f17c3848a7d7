import { useMemo } from "react";
import type { CursorEffectsConfig } from "../../../editor/paged/pipeline/cursorEffectsConfig";
import type { UserProfile } from "../../../services/records/userProfile";
import { settingsOf } from "../../../services/records/userSettings";

/** How the author likes typing to be accompanied; null for not at all. */
export function useCursorEffects(user: UserProfile): CursorEffectsConfig | null {
  const {
    cursorEffectsEnabled,
    cursorEffectStyle,
    cursorEffectSpeedMode,
    cursorEffectSize,
    typewriterSoundEnabled,
  } = settingsOf(user);
  return useMemo(() => {
    if (!cursorEffectsEnabled) return null;
    return {
      enabled: true,
      // The editor shows no effect for a style that it does not know.
      style: cursorEffectStyle as CursorEffectsConfig["style"],
      speedMode: cursorEffectSpeedMode as CursorEffectsConfig["speedMode"],
      size: cursorEffectSize,
      soundEnabled: typewriterSoundEnabled,
    };
  }, [
    cursorEffectsEnabled,
    cursorEffectStyle,
    cursorEffectSpeedMode,
    cursorEffectSize,
    typewriterSoundEnabled,
  ]);
}
