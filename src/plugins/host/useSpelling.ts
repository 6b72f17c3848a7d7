import type { EditorView } from "prosemirror-view";
import { useEffect } from "react";
import { logger } from "../../services/logger";
import { useAnalysisData } from "../analysis/AnalysisData";
import { ANALYSIS_PLUGIN_IDS } from "../analysis/analysisPlugins";
import { onPersonalDictionaryChanged } from "../spelling/personalDictionary";
import { spellCheckService } from "../spelling/spellCheckService";
import {
  forceSpellCheckRescan,
  setSpellCheckEnabled,
  setSpellCheckPaused,
} from "../spelling/spellCheckState";

interface SpellingOptions {
  /** The author's; without one the dictionary stays as it is. */
  language: string | undefined;
  isPaused: boolean;
}

/** Has the spelling checked while its overlay is on, with the dictionary of the author's language. */
export function useSpelling(view: EditorView | undefined, options: SpellingOptions): void {
  const { language, isPaused } = options;
  const { enabledPlugins, entities } = useAnalysisData();
  const isOn = enabledPlugins.has(ANALYSIS_PLUGIN_IDS.SPELL_CHECK);
  useEffect(() => {
    if (!view) return;
    if (isOn) void loadDictionary(view, language || spellCheckService.getLocale());
    setSpellCheckEnabled(view, isOn);
  }, [view, isOn, language]);
  const { entityList } = entities;
  useEffect(() => {
    const names = entityList.flatMap(({ matchPatterns }) => matchPatterns);
    if (spellCheckService.setStoryNames(names) && view) forceSpellCheckRescan(view);
  }, [view, entityList]);
  useEffect(() => {
    if (view) setSpellCheckPaused(view, isPaused);
  }, [view, isPaused]);
  useEffect(
    () => (view ? onPersonalDictionaryChanged(() => forceSpellCheckRescan(view)) : undefined),
    [view],
  );
}

async function loadDictionary(view: EditorView, locale: string): Promise<void> {
  if (spellCheckService.isLoaded() && spellCheckService.getLocale() === locale) return;
  // The first scan waits for the first dictionary.
  const isOther = spellCheckService.isInUse();
  try {
    await spellCheckService.switchLocale(locale);
    if (isOther) forceSpellCheckRescan(view);
  } catch (error) {
    // Until there is a dictionary, all words are right.
    logger.warn("[SpellCheck] Failed to load a dictionary", { locale, reason: String(error) });
  }
}
