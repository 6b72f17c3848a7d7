/*
 * Keeps the tension of the chapters in the editor's plugin state, derives markers from it and the
 * text, and draws them beside the pages. New data enters as metadata of a transaction, the scan
 * plugin computes the markers, and the overlay gets them together with the document they were
 * computed for. Callers set only the data; the markers follow from it.
 */
import type { Node } from "prosemirror-model";
import { PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { followState } from "../overlays/followState";
import { createScanPlugin, NOTHING_SCANNED } from "../overlays/rescan/createScanPlugin";
import type { RescanState } from "../overlays/rescan/deferredRescan";
import {
  type ChapterTensionPoint,
  computeTensionMarkers,
  type TensionMarker,
} from "./computeTensionMarkers";
import { TensionArcOverlay } from "./TensionArcOverlay";

/**
 * The markers are derived from the data and hold positions of `itemsDoc`, so these belong together
 * and can't be mixed with those of another scan.
 */
interface TensionState extends RescanState {
  tensionData: readonly ChapterTensionPoint[];
  tensionMarkers: readonly TensionMarker[];
}

export const tensionArcPluginKey = new PluginKey<TensionState>("tension-arc");

function createEditingPlugin() {
  // Needs nothing but the document and the data and finishes without waiting, so the same function
  // can serve both the immediate scan and the later one.
  const scan = (doc: Node, { tensionData }: TensionState) => ({
    tensionMarkers: computeTensionMarkers(doc, tensionData),
  });
  return createScanPlugin<TensionState>({
    key: tensionArcPluginKey,
    initial: { ...NOTHING_SCANNED, tensionData: [], tensionMarkers: [] },
    // Without data no marker could come out, so there is nothing to scan for.
    isOn: (state) => state.tensionData.length > 0,
    readInput: (state) => state.tensionData,
    scanAtOnce: scan,
    rescan: scan,
  });
}

/** Shows in the margin how tense the story is. */
export const createTensionArcPlugin = (): EditorPlugin<TensionState | undefined> => ({
  id: "tension-arc",
  name: "Tension Arc",
  editingPlugins: [createEditingPlugin()],
  ...followState(tensionArcPluginKey, (state) => [state.tensionMarkers, state.itemsDoc]),
  // Draws nothing while there is no state or no marker. The view goes along so that the bars can
  // follow text written after the last scan.
  renderOverlay: (context, state, view) =>
    state &&
    state.tensionMarkers.length > 0 && (
      <TensionArcOverlay
        context={context}
        markers={state.tensionMarkers}
        itemsDoc={state.itemsDoc}
        view={view}
      />
    ),
});

/** An empty list takes the bars away. */
export function updateTensionArcData(
  view: EditorView,
  tensionData: readonly ChapterTensionPoint[],
): void {
  // Names only the data, leaving the markers to the scan.
  const change: Partial<TensionState> = { tensionData };
  // The transaction carries metadata and no steps, so the author's text stays as it is.
  view.dispatch(view.state.tr.setMeta(tensionArcPluginKey, change));
}
