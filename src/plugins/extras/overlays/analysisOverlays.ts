import { Eye, Flame, type LucideIcon, MessageCircle, Pencil, Users, Zap } from "lucide-react";
import { ANALYSIS_PLUGIN_IDS } from "../../analysis/analysisPlugins";

interface AnalysisOverlay {
  id: string;
  name: string;
  description: string;
  Icon: LucideIcon;
}

/** What the author can switch on over the pages. */
export const PLUGINS: readonly AnalysisOverlay[] = [
  {
    id: ANALYSIS_PLUGIN_IDS.ENTITY_HIGHLIGHT,
    name: "Entity Highlights",
    description: "Highlight characters, locations, and other entities in text",
    Icon: Users,
  },
  {
    id: ANALYSIS_PLUGIN_IDS.POV_DECORATION,
    name: "POV Markers",
    description: "Mark point-of-view shifts between characters",
    Icon: Eye,
  },
  {
    id: ANALYSIS_PLUGIN_IDS.PACING_HEATMAP,
    name: "Pacing Heatmap",
    description: "Visualize fast and slow pacing across the manuscript",
    Icon: Flame,
  },
  {
    id: ANALYSIS_PLUGIN_IDS.DIALOGUE_ATTRIBUTION,
    name: "Show Dialogue",
    description: "Highlight dialogue passages in the manuscript",
    Icon: MessageCircle,
  },
  {
    id: ANALYSIS_PLUGIN_IDS.TENSION_ARC,
    name: "Tension Arc",
    description: "Overlay the tension/conflict curve on the document",
    Icon: Zap,
  },
  {
    id: ANALYSIS_PLUGIN_IDS.SPELL_CHECK,
    name: "Spell Check",
    description: "Highlight misspelled words with real-time suggestions",
    Icon: Pencil,
  },
];

/** Of all that can be switched on, the Codex for instance, only those over the pages count. */
export const countActiveOverlays = (enabledPlugins: ReadonlySet<string>): number =>
  PLUGINS.filter(({ id }) => enabledPlugins.has(id)).length;
