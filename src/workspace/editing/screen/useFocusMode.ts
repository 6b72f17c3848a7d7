import { useEffect, useEffectEvent, useRef, useState } from "react";
import { isShortcut } from "../../../ui/shortcuts";
import { EDITING_KEYS } from "../editingKeys";

/**
 * Everything but the pages is put away, and comes back with the same keys or Escape. `isEscapeTaken` says
 * whether something is open for which Escape is meant.
 */
export function useFocusMode(isEscapeTaken: () => boolean) {
  const [isFocusMode, setIsFocusMode] = useState(false);
  const toggle = () => setIsFocusMode((isOn) => !isOn);

  // What Escape closes is gone by the time that the key arrives here.
  const wasTaken = useRef(false);
  const noteLayers = useEffectEvent(() => {
    wasTaken.current = isEscapeTaken();
  });
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const { key, target, isComposing } = event;
    const isToggle = isShortcut(event, EDITING_KEYS.focusMode);
    // The text takes every Escape, though it does nothing with it.
    const isInText = target instanceof Element && target.matches(".ProseMirror");
    const isFree = !wasTaken.current && (isInText || !event.defaultPrevented);
    const isLeaving = key === "Escape" && !isComposing && isFocusMode && isFree;
    if (!isToggle && !isLeaving) return;
    event.preventDefault();
    toggle();
  });
  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;
    window.addEventListener("keydown", () => noteLayers(), { signal, capture: true });
    window.addEventListener("keydown", (event) => handleKey(event), { signal });
    return () => listeners.abort();
  }, []);
  return { isFocusMode, toggleFocusMode: toggle };
}
