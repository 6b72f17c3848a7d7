import type { Node } from "prosemirror-model";
import { Plugin, PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { HighlightOverlay, type HighlightRange } from "../overlays/boxes/HighlightOverlay";
import type { WritingIntelligenceState } from "./session/WritingIntelligenceState";
import {
  followView,
  getTouchedParagraphs,
  getWIState,
  recordTransaction,
} from "./session/writingSession";
import { listConfidenceRanges, listHesitationRanges } from "./session/writingZones";

interface WritingOverlayState {
  ranges: readonly HighlightRange[];
  /** The document in which the ranges stand. */
  itemsDoc: Node;
}

export const wiPluginKey = new PluginKey("writing-intelligence");

/** Measures how the author writes, and shows it over the pages. Without a session it does nothing. */
export function createWritingIntelligencePlugin(): EditorPlugin<WritingOverlayState | null> {
  let shown: WritingIntelligenceState | undefined;
  return {
    id: "writing-intelligence",
    name: "Writing Intelligence",
    editingPlugins: [createEditingPlugin()],
    initialize(view) {
      shown = getWIState();
      return readOverlay(view, shown);
    },
    // Asked after every key press, and mostly the state is the same.
    onStateChange(view) {
      const before = shown;
      shown = getWIState();
      const isOff = shown.activeOverlay === "none" && before?.activeOverlay === "none";
      return shown === before || isOff ? undefined : readOverlay(view, shown);
    },
    renderOverlay: (context, state, view) =>
      state && <HighlightOverlay context={context} view={view} {...state} />,
  };
}

const createEditingPlugin = () =>
  new Plugin({
    key: wiPluginKey,
    state: { init: () => null, apply: recordTransaction },
    view: followView,
  });

/** Null when nothing is to be drawn. */
function readOverlay(
  { state: { doc } }: EditorView,
  { activeOverlay }: WritingIntelligenceState,
): WritingOverlayState | null {
  // Not those of the live figures: the author may have typed on since.
  const paragraphs = getTouchedParagraphs();
  switch (activeOverlay) {
    case "none":
      return null;
    case "confidence":
      return { ranges: listConfidenceRanges(paragraphs), itemsDoc: doc };
    case "hesitation":
      return { ranges: listHesitationRanges(paragraphs), itemsDoc: doc };
  }
}
