/*
 * Marks paragraphs with the colour of the character they name most. `updatePovCharacterNames`
 * sends the names in the meta of a transaction, the scan plugin awaits the paragraphs' characters
 * from `computeParagraphPovsAsync`, and the highlight plugin draws them from the state.
 */
import { PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { createHighlightPlugin } from "../overlays/boxes/createHighlightPlugin";
import { createScanPlugin, NOTHING_SCANNED } from "../overlays/rescan/createScanPlugin";
import type { RescanState } from "../overlays/rescan/deferredRescan";
import { colorWithAlpha } from "./characterColor";
import { computeParagraphPovsAsync, type ParagraphPov } from "./computeParagraphPovs";
import type { CharacterNames } from "./countMentions";

interface PovState extends RescanState {
  characterNames: CharacterNames;
  paragraphPovs: readonly ParagraphPov[];
}

export const povDecorationPluginKey = new PluginKey<PovState>("pov-decoration");

const createEditingPlugin = () =>
  createScanPlugin<PovState>({
    key: povDecorationPluginKey,
    initial: { ...NOTHING_SCANNED, characterNames: new Map(), paragraphPovs: [] },
    isOn: (state) => state.characterNames.size > 0,
    readInput: (state) => state.characterNames,
    // There is no scan at once here, because the mentions are counted in a worker and the answer
    // has to be awaited.
    rescan: async (doc, { characterNames }) => ({
      paragraphPovs: await computeParagraphPovsAsync(doc, characterNames),
    }),
  });

/** Marks each paragraph with the colour of the character whom it names most. */
export const createPovDecorationPlugin = () =>
  createHighlightPlugin({
    id: "pov-decoration",
    name: "POV Detection",
    key: povDecorationPluginKey,
    editingPlugin: createEditingPlugin(),
    readItems: (state) => state.paragraphPovs,
    // The same colour serves twice: solid for the bar at the left, at 6 percent behind the text.
    toRanges: ({ from, to, characterId, color }, index) => [
      {
        id: `pov-${characterId}-${index}`,
        from,
        to,
        color: colorWithAlpha(color, 0.06),
        borderLeft: `4px solid ${color}`,
      },
    ],
  });

/** An empty map takes all marks away. */
export function updatePovCharacterNames(view: EditorView, characterNames: CharacterNames): void {
  // Undefined when the view's state has no such plugin; the names are then sent without a
  // comparison.
  const known = povDecorationPluginKey.getState(view.state)?.characterNames;
  // The host sends the names again whenever any overlay is switched.
  if (known && areSameNames(known, characterNames)) return;
  const change: Partial<PovState> = { characterNames };
  // Goes in the same transaction, so that the marks of the old names do not outlast them.
  if (characterNames.size === 0) change.paragraphPovs = [];
  view.dispatch(view.state.tr.setMeta(povDecorationPluginKey, change));
}

/**
 * With equal sizes, finding each entry of one map in the other is enough. The order of the names
 * is not compared.
 */
const areSameNames = (a: CharacterNames, b: CharacterNames) =>
  a.size === b.size && [...a].every(([name, id]) => b.get(name) === id);
