/*
 * Holds the pause as local state and keeps it in step with the desktop shell where there is one.
 * The stored value is asked for once on mount, later changes arrive through the shell's event, and
 * a toggle here is sent back to it. The key listener is added once and reaches the current toggle
 * through an effect event.
 */
import { useEffect, useEffectEvent, useState } from "react";

const TAKES_TEXT = "input, textarea, [contenteditable]:not([contenteditable='false'])";

/** Whether misspellings are left unmarked. The shell remembers it; a plain browser does not. */
export function useSpellCheckPause() {
  const [isPaused, setIsPaused] = useState(false);
  const toggle = () => {
    setIsPaused(!isPaused);
    // The screen keeps what the author chose.
    window.DesktopBridge?.setSpellCheckPaused?.(!isPaused).catch(() => {});
  };

  useEffect(() => {
    const shell = window.DesktopBridge;
    if (!shell?.getSpellCheckPaused) return;
    let isOver = false;
    const load = async (answer: Promise<unknown>) => {
      const paused = await answer;
      // An answer that comes after unmounting, or that is no boolean, leaves the state as it is.
      if (isOver || typeof paused !== "boolean") return;
      setIsPaused(paused);
      console.log(`[spell check] loaded paused=${paused}`);
    };
    load(shell.getSpellCheckPaused()).catch(() => {});
    const stop = shell.onSpellCheckPausedChanged?.((paused) => setIsPaused(Boolean(paused)));
    return () => {
      isOver = true;
      stop?.();
    };
  }, []);

  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, shiftKey, altKey, target } = event;
    // Shift makes the key arrive as "S", hence the lower-casing.
    if (!(ctrlKey || metaKey) || !shiftKey || altKey || key.toLowerCase() !== "s") return;
    // In the text, the menu has these keys.
    if (target instanceof Element && target.closest(TAKES_TEXT)) return;
    event.preventDefault();
    toggle();
  });
  useEffect(() => {
    const listen = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener("keydown", listen);
    return () => window.removeEventListener("keydown", listen);
  }, []);
  return { isPaused, toggle };
}
