/*
 * Builds the editor plugin that highlights dialogue, and the switch that pauses it. A scan plugin
 * keeps the quotations found in its state and has changed text searched again by way of
 * `scanDialogueAsync`; the highlight plugin reads that state, picks the speeches and cuts them
 * into pieces to draw. It begins paused, so no quotation is searched for until
 * `setDialogueAttributionPaused` is called with false.
 */
import { PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { createHighlightPlugin } from "../overlays/boxes/createHighlightPlugin";
import { createScanPlugin, NOTHING_SCANNED } from "../overlays/rescan/createScanPlugin";
import type { RescanState } from "../overlays/rescan/deferredRescan";
import { rescanBlocks } from "../overlays/rescan/rescanBlocks";
import { type DialogueSpan, listSpeeches } from "./findDialogue";
import { scanDialogueAsync } from "./scanDialogueAsync";
import { splitDialogueSpan } from "./splitDialogueSpan";

interface DialogueState extends RescanState {
  dialogueSpans: readonly DialogueSpan[];
  paused: boolean;
}

export const dialogueAttributionPluginKey = new PluginKey<DialogueState>("dialogue-attribution");

const createEditingPlugin = () =>
  createScanPlugin<DialogueState>({
    key: dialogueAttributionPluginKey,
    // Opening a book is not the time to search it.
    initial: { ...NOTHING_SCANNED, dialogueSpans: [], paused: true },
    isOn: (state) => !state.paused,
    readInput: (state) => state.paused,
    // The earlier spans go in together with the document they were found in, as their positions
    // hold only there.
    rescan: async (doc, { dialogueSpans: items, itemsDoc }) => ({
      dialogueSpans: await rescanBlocks(doc, { items, itemsDoc }, scanDialogueAsync),
    }),
  });

/** Tints what is said between quotation marks. */
export const createDialogueAttributionPlugin = () =>
  createHighlightPlugin({
    id: "dialogue-attribution",
    name: "Show Dialogue",
    key: dialogueAttributionPluginKey,
    editingPlugin: createEditingPlugin(),
    // The state keeps quotations in double and in single marks alike; which kind counts as speech
    // is settled here, over the whole text.
    readItems: (state) => listSpeeches(state.dialogueSpans),
    // One quotation may give several ranges, so the id carries a piece number: the second piece of
    // the first speech, beginning at position 7, is `dialogue-7-0-1`.
    toRanges: (span, index) =>
      splitDialogueSpan(span).map((piece, pieceIndex) => ({
        ...piece,
        id: `dialogue-${span.from}-${index}-${pieceIndex}`,
        color: "rgba(99, 102, 241, 0.14)",
      })),
  });

/** Paused, it scans nothing and shows nothing. */
export function setDialogueAttributionPaused(view: EditorView, paused: boolean): void {
  // Pausing drops the spans and their document together, so neither is left without the other.
  // Going on needs only the flag.
  const change: Partial<DialogueState> = paused
    ? { paused, dialogueSpans: [], itemsDoc: null }
    : { paused };
  // The change travels as metadata under the plugin's key and leaves the text untouched.
  view.dispatch(view.state.tr.setMeta(dialogueAttributionPluginKey, change));
}
