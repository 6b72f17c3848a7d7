/*
 * Builds an editor plug-in that colours what a ProseMirror plug-in keeps in its state. followState
 * tells when a new state is to be shown; renderOverlay then reads the items from it, turns them
 * into ranges and hands these to HighlightOverlay.
 */
import type { Plugin, PluginKey } from "prosemirror-state";
import type { EditorPlugin } from "../../../editor/widget/plugins/EditorPlugin";
import { remember } from "../../../model/remember";
import { followState } from "../followState";
import type { RescanState } from "../rescan/deferredRescan";
import { HighlightOverlay, type HighlightRange } from "./HighlightOverlay";

interface HighlightPlugin<State, Item> {
  id: string;
  name: string;
  key: PluginKey<State>;
  editingPlugin: Plugin<State>;
  /**
   * Should give back the same array while the items are the same: followState compares by
   * identity, and a fresh array would count as a change.
   */
  readItems: (state: State) => readonly Item[];
  /**
   * An item may give several ranges, or an empty array to stay unmarked.
   */
  toRanges: (item: Item, index: number) => HighlightRange[];
  /** The items are words: one in which something is written is no longer marked. */
  areWords?: boolean;
}

/** Colours what an editing plug-in finds in the text. */
export function createHighlightPlugin<State extends RescanState, Item>({
  id,
  name,
  key,
  editingPlugin,
  readItems,
  toRanges,
  areWords,
}: HighlightPlugin<State, Item>): EditorPlugin<State | undefined> {
  // HighlightOverlay compares its ranges by identity too, so a new array for the same items would
  // render it and draw again.
  const listRanges = remember((items: readonly Item[]) => items.flatMap(toRanges));
  return {
    id,
    name,
    editingPlugins: [editingPlugin],
    ...followState(key, (state) => [readItems(state), state.itemsDoc]),
    renderOverlay: (context, state, view) =>
      state && (
        <HighlightOverlay
          context={context}
          ranges={listRanges(readItems(state))}
          itemsDoc={state.itemsDoc}
          view={view}
          areWords={areWords}
        />
      ),
  };
}
