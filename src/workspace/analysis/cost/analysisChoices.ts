/*
 * Holds the table of analyses from which labels, prices and default ticks are derived, so a new
 * analysis needs its row here as well as its key in ANALYSIS_KEYS. listOffered narrows the table
 * to what a service offers and rewords some rows, and selectAnalyses turns a yes-or-no question
 * about each key into a complete set of options. The derived constants are computed while the
 * module loads, so they have to stay below the table.
 */
import {
  ANALYSIS_KEYS,
  type AnalysisKey,
  type AnalysisOptions,
} from "../../../services/records/analysisOptions";
import type { OfferedAnalyses } from "../../../services/records/featureFlags";

interface AnalysisChoice {
  /**
   * Ties the row to the selection, the cost table and the service's offer, so it must occur once:
   * of two rows with the same key, the later one would set the cost.
   */
  key: AnalysisKey;
  /**
   * This and the description can be replaced by COUNTED_CHOICES; key and cost stay the same.
   */
  label: string;
  description: string;
  /** Tokens, before the length of the book counts. */
  cost: number;
  /**
   * Sets the starting ticks and those of the "Defaults" button. A stored selection is laid over
   * it.
   */
  isOnByDefault: boolean;
}

/** In the order in which they are offered. */
export const ANALYSIS_OPTION_CHOICES: readonly AnalysisChoice[] = [
  choice("plotAnalysis", "Plot Analysis", "Story arc and structure"),
  choice("pacing", "Pacing & Sentiment", "Chapter-by-chapter pacing"),
  choice("dialogue", "Dialogue vs Narrative", "Dialogue ratio analysis"),
  choice("dialogueDistinctiveness", "Dialogue Distinctiveness", "Per-character voice"),
  choice("marketAnalysis", "Market & Publishing", "Comparables and audience fit"),
  choice("readability", "Readability", "Reading level and ease"),
  choice("worldbuilding", "Worldbuilding & Lore", "Powers the World Map view", 3),
  choice("characterAnalysis", "Character Realism", "Character depth and arcs"),
  choice("audiencePersonaAnalysis", "Audience Persona", "Target reader profiles"),
  choice("sensitivityAnalysis", "Sensitivity Meter", "Sensitive content review", 2),
  choice("tensionConflictAnalysis", "Tension & Conflict", "Chapter tension curve"),
  choice("nlpAnalysis", "Natural Language", "Entities, vocabulary, style"),
  choice("fullCritique", "Full Critique", "Comprehensive review", 6),
  choice("consistencyAnalysis", "Consistency & Continuity", "Timeline and character checks"),
  choice("spellingAnalysis", "Spelling & Grammar", "Typos and grammar"),
  choice("themeSymbolismAnalysis", "Theme & Symbolism", "Recurring themes and motifs", 2),
  choice("repetitionAnalysis", "Repetition", "Overused words and phrases"),
  choice("factChecker", "Fact Checker", "Verify factual claims", 3, false),
  choice("originalityAnalysis", "Originality & IP Check", "Plagiarism / mimicry scan", 3, false),
  choice("showTellAnalysis", "Show vs Tell", "Narrative density", 1, false),
];

/** What the author is promised where the service only counts. */
const COUNTED_CHOICES: Partial<Record<AnalysisKey, Pick<AnalysisChoice, "label" | "description">>> =
  {
    pacing: { label: "Pacing", description: "Chapter-by-chapter pacing" },
    worldbuilding: {
      label: "Worldbuilding",
      description: "People and places, for the Codex and the World Map",
    },
    characterAnalysis: { label: "Characters", description: "Who is named, for the POV markers" },
  };

/** A service that says what it offers counts; any other one makes all analyses, and judges. */
export const listOffered = (offered: OfferedAnalyses | undefined): readonly AnalysisChoice[] =>
  offered
    ? ANALYSIS_OPTION_CHOICES.filter(({ key }) => key in offered).map((one) => ({
        ...one,
        ...COUNTED_CHOICES[one.key],
      }))
    : ANALYSIS_OPTION_CHOICES;

/**
 * Has to remain a function declaration: the table above calls it before this line is reached,
 * which works only because declarations are hoisted. A row names cost and default only where they
 * differ from 1 and ticked, though "showTellAnalysis" must spell out its 1 to get to the `false`.
 */
function choice(
  key: AnalysisKey,
  label: string,
  description: string,
  cost = 1,
  isOnByDefault = true,
): AnalysisChoice {
  return { key, label, description, cost, isOnByDefault };
}

/**
 * The cast vouches for a cost under every key; one without a row in the table would read as
 * undefined.
 */
export const ANALYSIS_TOKEN_COSTS = Object.fromEntries(
  ANALYSIS_OPTION_CHOICES.map(({ key, cost }) => [key, cost]),
) as Record<AnalysisKey, number>;

/**
 * DEFAULTS is declared further down, so this may be called only once the module has loaded. Each
 * call makes a new object.
 */
export const defaultSelections = () => selectAnalyses((key) => DEFAULTS.has(key));

/**
 * 17 of the 20 rows, with a base cost of 26 tokens together.
 */
const DEFAULTS = new Set(
  ANALYSIS_OPTION_CHOICES.filter(({ isOnByDefault }) => isOnByDefault).map(({ key }) => key),
);

/** All options, in the order in which they are sent. */
export const selectAnalyses = (isSelected: (key: AnalysisKey) => boolean) =>
  Object.fromEntries(ANALYSIS_KEYS.map((key) => [key, isSelected(key)])) as AnalysisOptions;
