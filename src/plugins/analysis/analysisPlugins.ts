/** The ids of what the author can switch on over the pages. */
export const ANALYSIS_PLUGIN_IDS = {
  ENTITY_HIGHLIGHT: "entity-highlight",
  POV_DECORATION: "pov-decoration",
  PACING_HEATMAP: "pacing-heatmap",
  DIALOGUE_ATTRIBUTION: "dialogue-attribution",
  TENSION_ARC: "tension-arc",
  SPELL_CHECK: "spell-check",
  CODEX: "codex",
} as const;

export const DEFAULT_ENABLED: ReadonlySet<string> = new Set();
