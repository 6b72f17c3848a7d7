/*
 * Defines the overlays that can be drawn over a manuscript, each tied to its editor plug-in and to
 * the part of the analysis it needs. `show` passes findings on to the plug-in in one editor view,
 * or an empty value when it gets null. `explainMissing` looks at the stored analysis and gives the
 * reason why there is nothing to draw. The plug-ins are made when the module loads and shared by
 * the editors, so what was last given is remembered for each view.
 */
import { Eye, Flame, type LucideIcon, MessageCircle, Pencil, Users, Zap } from "lucide-react";
import type { EditorView } from "prosemirror-view";
import type { EditorPlugin } from "../../../editor/widget/plugins/EditorPlugin";
import type { ManuscriptAnalysis } from "../../../services/records/manuscriptAnalysis";
import type { AnalysisEntity } from "../../analysis/AnalysisEntity";
import { ANALYSIS_PLUGIN_IDS } from "../../analysis/analysisPlugins";
import {
  createDialogueAttributionPlugin,
  setDialogueAttributionPaused,
} from "../../dialogue/createDialogueAttributionPlugin";
import { createEntityHighlightPlugin } from "../../entities/createEntityHighlightPlugin";
import { updateEntityHighlightEntities } from "../../entities/entityHighlightState";
import { listPacing } from "../../pacing/computeParagraphPacing";
import {
  createPacingHeatmapPlugin,
  updatePacingHeatmapData,
} from "../../pacing/createPacingHeatmapPlugin";
import { buildCharacterNames } from "../../pointOfView/characterNames";
import {
  createPovDecorationPlugin,
  updatePovCharacterNames,
} from "../../pointOfView/createPovDecorationPlugin";
import { createSpellCheckPlugin } from "../../spelling/createSpellCheckPlugin";
import { createTensionArcPlugin, updateTensionArcData } from "../../tension/createTensionArcPlugin";

/**
 * `id` is what the set of enabled plug-ins holds and what the data status is looked up by.
 */
interface AnalysisOverlay {
  id: string;
  name: string;
  description: string;
  Icon: LucideIcon;
  /** Made once: each book's editor gets the same one. */
  plugin: EditorPlugin;
  /** Gives it what the analysis has for it, or takes that away while it is off. */
  show?: (view: EditorView, findings: Findings | null) => void;
  /** Why there is nothing to show. Without it, the text itself is enough. */
  explainMissing?: (analysis: ManuscriptAnalysis) => string | null;
}

/**
 * `analysis` can be undefined, so what reads it needs a fallback, and one that is the same object
 * each time.
 */
export interface Findings {
  entities: readonly AnalysisEntity[];
  analysis: ManuscriptAnalysis | undefined;
}

/**
 * One shared array, since `onChange` compares by identity: a fresh `[]` at each call would count
 * as new data and update the plug-in again.
 */
const NONE: readonly never[] = [];
const NO_ENTITIES = "Missing data — run entity extraction first";

/** What the author can switch on over the pages, in the order in which it is drawn. */
export const PLUGINS: readonly AnalysisOverlay[] = [
  {
    id: ANALYSIS_PLUGIN_IDS.ENTITY_HIGHLIGHT,
    name: "Entity Highlights",
    description: "Highlight characters, locations, and other entities in text",
    Icon: Users,
    plugin: createEntityHighlightPlugin(),
    show: onChange(updateEntityHighlightEntities, ({ entities }) => entities, NONE),
    // One of the three sources is enough. The two lists need at least one entry, while `entities`
    // counts by merely being there, even as an empty object.
    explainMissing: ({ characterAnalysis, worldMap, nlpAnalysis }) =>
      characterAnalysis?.characters?.length || worldMap?.nodes?.length || nlpAnalysis?.entities
        ? null
        : NO_ENTITIES,
  },
  {
    id: ANALYSIS_PLUGIN_IDS.POV_DECORATION,
    name: "POV Markers",
    description: "Mark whom each paragraph names most, never a first-person narrator",
    Icon: Eye,
    plugin: createPovDecorationPlugin(),
    show: onChange(
      updatePovCharacterNames,
      ({ entities }) => buildCharacterNames(entities),
      new Map(),
    ),
    // Only characters count here: a world map with places, enough for the entity highlights, still
    // gives the message.
    explainMissing: ({ characterAnalysis }) =>
      characterAnalysis?.characters?.length ? null : NO_ENTITIES,
  },
  {
    id: ANALYSIS_PLUGIN_IDS.PACING_HEATMAP,
    name: "Pacing Heatmap",
    description: "Visualize fast and slow pacing across the manuscript",
    Icon: Flame,
    plugin: createPacingHeatmapPlugin(),
    show: onChange(
      updatePacingHeatmapData,
      ({ analysis }) => (analysis?.pacingAnalysis ? listPacing(analysis.pacingAnalysis) : NONE),
      NONE,
    ),
    // An analysis that is there but has an empty list of points counts as missing too.
    explainMissing: ({ pacingAnalysis }) =>
      pacingAnalysis?.points?.length ? null : "Missing data — run pacing analysis first",
  },
  {
    id: ANALYSIS_PLUGIN_IDS.DIALOGUE_ATTRIBUTION,
    name: "Show Dialogue",
    description: "Highlight what is said between quotation marks",
    Icon: MessageCircle,
    plugin: createDialogueAttributionPlugin(),
    show: onChange(setDialogueAttributionPaused, () => false, true),
  },
  {
    id: ANALYSIS_PLUGIN_IDS.TENSION_ARC,
    name: "Tension Arc",
    description: "Overlay the tension/conflict curve on the document",
    Icon: Zap,
    plugin: createTensionArcPlugin(),
    show: onChange(updateTensionArcData, readTension, NONE),
    explainMissing: explainMissingTension,
  },
  {
    id: ANALYSIS_PLUGIN_IDS.SPELL_CHECK,
    name: "Spell Check",
    description: "Highlight misspelled words with real-time suggestions",
    Icon: Pencil,
    plugin: createSpellCheckPlugin(),
  },
];

/** Of all that can be switched on, the Codex for instance, only those over the pages count. */
export const countActiveOverlays = (enabledPlugins: ReadonlySet<string>): number =>
  PLUGINS.filter(({ id }) => enabledPlugins.has(id)).length;

/** What an overlay has been given before costs it nothing. */
function onChange<Data>(
  update: (view: EditorView, data: Data) => void,
  read: (findings: Findings) => Data,
  nothing: Data,
): AnalysisOverlay["show"] {
  // Keyed by view because one plug-in serves several editors, and weakly, so that an entry doesn't
  // keep a closed editor's view in memory.
  const given = new WeakMap<EditorView, { data: Data }>();
  return (view, findings) => {
    // `read` has to return the same object for unchanged findings, or the comparison below never
    // holds. Dialogue shows the course: the first findings give false, which differs from the
    // undefined of a new view, and update it; the next give false again and stop; null gives true
    // and updates it once more.
    const data = findings ? read(findings) : nothing;
    if (given.get(view)?.data === data) return;
    // Noted before the update, so that a call for the same view and data made during it stops at
    // the comparison.
    given.set(view, { data });
    update(view, data);
  };
}

function readTension({ analysis }: Findings) {
  const tension = analysis?.tensionConflictAnalysis;
  // No tension analysis at all is the usual state before a run and stays silent; only one without
  // points is logged. As `onChange` reads before it compares, this happens at each call with such
  // findings.
  if (tension && !tension.tensionData?.length) {
    console.warn(
      "[TensionArc] tensionConflictAnalysis exists but tensionData is empty: the analysis service may have returned its fallback result. Re-run analysis to retry.",
    );
  }
  // Only null and undefined are replaced: an empty `tensionData` is passed on as it is.
  return tension?.tensionData ?? NONE;
}

function explainMissingTension({ tensionConflictAnalysis: tension }: ManuscriptAnalysis) {
  // The order matters: first no analysis at all, then one with points, which needs no message.
  // What is left has no points, and its summary tells the two cases apart.
  if (!tension) return "Missing data — run tension analysis first";
  if (tension.tensionData?.length) return null;
  // Matched whatever the case: "A TECHNICAL ISSUE occurred" gives the first message, "Calm" or no
  // summary the second.
  return /technical issue/i.test(tension.summary ?? "")
    ? "Previous data lost to a failed re-run — force re-run to restore"
    : "Analysis returned no data — try re-running";
}
