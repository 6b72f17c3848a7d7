/*
 * Keeps the headings of the document in editor state and finds them anew by a delayed scan. A scan
 * that finds nothing new hands back the old array, so its identity tells whether anything has
 * changed.
 */
import { PluginKey } from "prosemirror-state";
import type { HeadingEntry } from "../../editor/schema/paragraphs/headings";
import { createScanPlugin, NOTHING_SCANNED } from "../overlays/rescan/createScanPlugin";
import type { RescanState } from "../overlays/rescan/deferredRescan";
import { collectHeadingsEnhanced } from "./collectHeadingsEnhanced";

export interface NavigationState extends RescanState {
  headings: readonly HeadingEntry[];
}

export const navigationPluginKey = new PluginKey<NavigationState>("navigation-sidebar");

/** Just before the pictures of the pages are renewed, so that both belong to one text. */
const RESCAN_DELAY_MS = 250;

/**
 * Starts with no headings and a scan already due, so the list fills without waiting for an edit.
 */
export const createNavigationPMPlugin = () =>
  createScanPlugin<NavigationState>({
    key: navigationPluginKey,
    initial: { ...NOTHING_SCANNED, needsRescan: true, headings: [] },
    isOn: () => true,
    readInput: () => null,
    delayMs: RESCAN_DELAY_MS,
    rescan(doc, { headings }) {
      const found = collectHeadingsEnhanced(doc);
      // Typing above a heading moves it but leaves its title: the new positions are taken, and
      // nothing is logged.
      if (haveSameTitles(found, headings)) {
        return { headings: haveSamePlaces(found, headings) ? headings : found };
      }
      const titles = found.filter(({ level }) => level === 0).map(({ text }) => text);
      console.debug("[nav-sidebar] Chapters:", titles);
      return { headings: found };
    },
  });

type Headings = readonly HeadingEntry[];

const haveSameTitles = (a: Headings, b: Headings) =>
  a.length === b.length &&
  a.every(({ text, level }, index) => text === b[index]?.text && level === b[index].level);

/**
 * Compares no lengths, so it holds only after haveSameTitles: an empty first list would equal any
 * other.
 */
const haveSamePlaces = (a: Headings, b: Headings) =>
  a.every(({ pmPos }, index) => pmPos === b[index]?.pmPos);
