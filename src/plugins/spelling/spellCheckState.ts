import { PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { createScanPlugin, NOTHING_SCANNED } from "../overlays/rescan/createScanPlugin";
import type { RescanState } from "../overlays/rescan/deferredRescan";
import { rescanLines } from "../overlays/rescan/rescanBlocks";
import { extractWordsAsync, findMisspellings, type Misspelling } from "./findMisspellings";
import { spellCheckService } from "./spellCheckService";

export interface SpellCheckState extends RescanState {
  enabled: boolean;
  /** Hides the misspellings, which are kept up to date. */
  paused: boolean;
  /** In the order of the text, with the positions of `itemsDoc`. */
  misspellings: readonly Misspelling[];
  /** Counts how often other words may have become right. */
  revision: number;
  /** The revision in which the misspellings were found. */
  scannedRevision: number;
}

export const spellCheckPluginKey = new PluginKey<SpellCheckState>("spell-check");

/** Finds the misspelled words: in the whole text when other words are right, else in what has changed. */
export const createSpellCheckPMPlugin = () =>
  createScanPlugin<SpellCheckState>({
    key: spellCheckPluginKey,
    initial: {
      ...NOTHING_SCANNED,
      enabled: false,
      paused: false,
      misspellings: [],
      revision: 0,
      scannedRevision: 0,
    },
    isOn: (state) => state.enabled,
    readInput: (state) => state.revision,
    async rescan(doc, { misspellings, itemsDoc, revision, scannedRevision }) {
      await spellCheckService.load();
      const found =
        revision === scannedRevision
          ? await rescanLines(doc, { items: misspellings, itemsDoc }, findMisspellings)
          : await extractWordsAsync(doc);
      return { misspellings: found, scannedRevision: revision };
    },
  });

export function setSpellCheckEnabled(view: EditorView, enabled: boolean): void {
  const state = spellCheckPluginKey.getState(view.state);
  if (!state || state.enabled === enabled) return;
  changeSpellCheck(view, { enabled, misspellings: [], revision: state.revision + 1 });
}

export function setSpellCheckPaused(view: EditorView, paused: boolean): void {
  if (spellCheckPluginKey.getState(view.state)?.paused !== paused)
    changeSpellCheck(view, { paused });
}

/**
 * For when other words are right: those of another dictionary, or one more of the author's own. That
 * one is no longer marked at once.
 */
export function forceSpellCheckRescan(view: EditorView, rightWord?: string): void {
  const state = spellCheckPluginKey.getState(view.state);
  if (!state) return;
  const misspellings = state.misspellings.filter(({ word }) => word !== rightWord);
  changeSpellCheck(view, { misspellings, revision: state.revision + 1 });
}

function changeSpellCheck(view: EditorView, change: Partial<SpellCheckState>): void {
  view.dispatch(view.state.tr.setMeta(spellCheckPluginKey, change));
}
