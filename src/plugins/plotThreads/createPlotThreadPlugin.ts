/*
 * Marks the keywords of plot threads in the text. `updatePlotThreadData` sends the threads in the
 * meta of a transaction; a first scan builds the pattern and the lookup from them and searches the
 * whole document, and later scans use both again. The highlight plugin draws whatever matches the
 * state holds.
 */
import { PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { createHighlightPlugin } from "../overlays/boxes/createHighlightPlugin";
import { createScanPlugin, NOTHING_SCANNED } from "../overlays/rescan/createScanPlugin";
import type { RescanState } from "../overlays/rescan/deferredRescan";
import { rescanLines } from "../overlays/rescan/rescanBlocks";
import {
  buildThreadLookup,
  buildThreadRegex,
  getThreadMatchId,
  type PlotThreadKeyword,
  type PlotThreadMatch,
  scanDocForThreads,
  type ThreadLookup,
  threadMatchesFromText,
} from "./findThreads";

interface PlotThreadState extends RescanState {
  threads: readonly PlotThreadKeyword[];
  /**
   * Null as long as no thread has a keyword of two letters or more; then nothing can match.
   */
  regex: RegExp | null;
  lookup: ThreadLookup;
  matches: readonly PlotThreadMatch[];
}

export const plotThreadPluginKey = new PluginKey<PlotThreadState>("plot-threads");

const createEditingPlugin = () =>
  createScanPlugin<PlotThreadState>({
    key: plotThreadPluginKey,
    initial: { ...NOTHING_SCANNED, threads: [], regex: null, lookup: new Map(), matches: [] },
    isOn: (state) => state.threads.length > 0,
    readInput: (state) => state.threads,
    scanAtOnce(doc, { threads }) {
      // Pattern and lookup must come from the same threads, as a hit that the lookup does not know
      // is dropped. They go into the state together with the matches, where `rescan` finds them.
      const regex = buildThreadRegex(threads);
      const lookup = buildThreadLookup(threads);
      return { regex, lookup, matches: scanDocForThreads(doc, regex, lookup) };
    },
    // Without a pattern this gives null instead of new matches. Otherwise the old matches go along
    // with the document they were found in, since their positions hold only there.
    rescan: async (doc, { regex, lookup, matches: items, itemsDoc }) =>
      regex && {
        matches: await rescanLines(
          doc,
          { items, itemsDoc },
          (text) => threadMatchesFromText(text, regex, lookup),
          moveMatch,
        ),
      },
  });

/**
 * The id contains the position and has to be made anew with it: a match of "Heist" at 10, moved by
 * 3, becomes "Heist:13".
 */
const moveMatch = (match: PlotThreadMatch, distance: number): PlotThreadMatch => ({
  ...match,
  id: getThreadMatchId(match, match.from + distance),
  from: match.from + distance,
  to: match.to + distance,
});

/** Marks the words of plot threads, in one colour where a thread is open and another where not. */
export const createPlotThreadPlugin = () =>
  createHighlightPlugin({
    id: "plot-threads",
    name: "Plot Threads",
    key: plotThreadPluginKey,
    editingPlugin: createEditingPlugin(),
    readItems: (state) => state.matches,
    toRanges({ id, from, to, status }) {
      // Any status but "open" gets the second colour, an unknown one too.
      const rgb = status === "open" ? "245, 158, 11" : "34, 197, 94";
      return [{ id, from, to, color: `rgba(${rgb}, 0.12)`, borderLeft: `3px solid rgb(${rgb})` }];
    },
    areWords: true,
  });

/** An empty list takes all marks away. */
export function updatePlotThreadData(
  view: EditorView,
  threads: readonly PlotThreadKeyword[],
): void {
  const change: Partial<PlotThreadState> = { threads };
  view.dispatch(view.state.tr.setMeta(plotThreadPluginKey, change));
}
