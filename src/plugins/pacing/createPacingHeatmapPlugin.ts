/*
 * Colours paragraphs by their pace. `updatePacingHeatmapData` sends the chapter points in the meta
 * of a transaction, the scan plugin derives paragraph paces from the points in its state, and the
 * highlight plugin turns those into coloured ranges. All of them meet under one plugin key.
 */
import type { Node } from "prosemirror-model";
import { PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { createHighlightPlugin } from "../overlays/boxes/createHighlightPlugin";
import { createScanPlugin, NOTHING_SCANNED } from "../overlays/rescan/createScanPlugin";
import type { RescanState } from "../overlays/rescan/deferredRescan";
import {
  type ChapterPacingPoint,
  computeParagraphPacing,
  type ParagraphPacing,
} from "./computeParagraphPacing";

interface PacingState extends RescanState {
  pacingData: readonly ChapterPacingPoint[];
  paragraphPacing: readonly ParagraphPacing[];
}

export const pacingHeatmapPluginKey = new PluginKey<PacingState>("pacing-heatmap");

function createEditingPlugin() {
  // Serves both kinds of scan: it needs only the document and the points, nothing of an earlier
  // result.
  const scan = (doc: Node, { pacingData }: PacingState) => ({
    paragraphPacing: computeParagraphPacing(doc, pacingData),
  });
  return createScanPlugin<PacingState>({
    key: pacingHeatmapPluginKey,
    initial: { ...NOTHING_SCANNED, pacingData: [], paragraphPacing: [] },
    isOn: (state) => state.pacingData.length > 0,
    readInput: (state) => state.pacingData,
    scanAtOnce: scan,
    rescan: scan,
  });
}

/** Tints each paragraph, from blue where the story is slow to red where it is fast. */
export const createPacingHeatmapPlugin = () =>
  createHighlightPlugin({
    id: "pacing-heatmap",
    name: "Pacing Heatmap",
    key: pacingHeatmapPluginKey,
    editingPlugin: createEditingPlugin(),
    readItems: (state) => state.paragraphPacing,
    // The index counts the paragraphs that have a pace, so an id can pass to another paragraph
    // when one before it comes or goes.
    toRanges: ({ from, to, pacing }, index) => [
      {
        id: `pacing-${index}`,
        from,
        to,
        color: getPacingColor(pacing),
      },
    ],
  });

export function getPacingColor(pacing: number): string {
  // 29 is still blue, 30 and 69 are yellow, 70 is red.
  const rgb = pacing < 30 ? "59, 130, 246" : pacing < 70 ? "250, 204, 21" : "239, 68, 68";
  // The tint also grows denser with the pace, from an opacity of 0.12 at 0 to 0.22 at 100.
  return `rgba(${rgb}, ${0.12 + (pacing / 100) * 0.1})`;
}

/** An empty list takes the heatmap away. */
export function updatePacingHeatmapData(
  view: EditorView,
  pacingData: readonly ChapterPacingPoint[],
): void {
  const change: Partial<PacingState> = { pacingData };
  view.dispatch(view.state.tr.setMeta(pacingHeatmapPluginKey, change));
}
