import { useEffect, useEffectEvent, useState, useSyncExternalStore } from "react";
import { ANALYSIS_PLUGIN_IDS } from "../../../plugins/analysis/analysisPlugins";
import { isShortcut } from "../../../ui/shortcuts";
import { EDITING_KEYS } from "../editingKeys";
import type { OpenBook } from "../OpenBook";

const TAKES_TEXT = "input, textarea, [contenteditable]:not([contenteditable='false'])";

const { SPELL_CHECK } = ANALYSIS_PLUGIN_IDS;

/**
 * Whether misspellings are marked: their overlay may be off, or paused. The shell remembers the pause; a plain
 * browser does not.
 */
export function useSpellCheck({ pluginSwitches }: OpenBook) {
  const { subscribe, getSnapshot, setPluginEnabled } = pluginSwitches;
  const isOn = useSyncExternalStore(subscribe, getSnapshot).has(SPELL_CHECK);
  const [isPaused, setIsPaused] = useState(false);
  /** Pauses it while misspellings are marked; else has them marked, whatever prevents that. */
  const toggle = () => {
    setPluginEnabled(SPELL_CHECK, true);
    if (!isOn && !isPaused) return;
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
    if (!isShortcut(event, EDITING_KEYS.spellCheck)) return;
    // In the text, the menu has these keys.
    if (event.target instanceof Element && event.target.closest(TAKES_TEXT)) return;
    event.preventDefault();
    toggle();
  });
  useEffect(() => {
    const listen = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener("keydown", listen);
    return () => window.removeEventListener("keydown", listen);
  }, []);
  return { isOn, isPaused, toggle };
}
