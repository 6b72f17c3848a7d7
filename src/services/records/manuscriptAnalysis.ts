import type { WorldMapData } from "../worldMapData";

/** A chapter with its title; without one it stands for an equal share of the words. */
export interface ChapterPlace {
  chapter: number;
  title?: string;
}

/** What the service found in the whole manuscript; an empty record means no results. */
export interface ManuscriptAnalysis {
  worldMap?: WorldMapData;
  characterAnalysis?: { characters?: AnalysisCharacter[] };
  nlpAnalysis?: NlpAnalysis;
  /** Why people and places were looked for and none was found, for the author. */
  noNames?: string;
  /** `pacingScore` runs from 0 to 10. */
  pacingAnalysis?: { points?: (ChapterPlace & { pacingScore: number })[] };
  /** `tension` runs from 0 to 100. */
  tensionConflictAnalysis?: {
    tensionData?: (ChapterPlace & { tension: number })[];
    summary?: string;
  };
  fullCritique?: { chapterCritiques?: ChapterCritique[]; [result: string]: unknown };
  chapterCritiques?: ChapterCritique[];
  repetitionAnalysis?: Record<string, unknown>;
  originalityAnalysis?: Record<string, unknown>;
  worldAnalysisCanonical?: Record<string, unknown>;
  /** The results of further analyses, which the page only carries along. */
  [analysis: string]: unknown;
}

export interface AnalysisCharacter {
  id?: string;
  name?: string;
  summary?: string;
  avatarUrl?: string;
  age?: string;
  sex?: string;
  nationality?: string;
  ethnicity?: string;
  role?: string;
  appearance?: { height?: string; weight?: string; hair?: string; style?: string };
  personality?: {
    traits?: string[];
    iqLevel?: string;
    mbti?: string;
    alignment?: string;
    interests?: string[];
    orientation?: string;
    relationshipStatus?: string;
  };
  trivia?: {
    likes?: string[];
    dislikes?: string[];
    favoriteFoods?: string[];
    allergies?: string[];
  };
  relationships?: { targetName?: string; [field: string]: unknown }[];
}

export interface NlpAnalysis {
  consistency?: {
    possibleNameVariants?: { canonical?: string; variants?: string[] }[];
    /** What begins with a name's word and means something else: "Will you", "Rose petals". */
    phrasesWithoutName?: string[];
  };
  entities?: {
    topPeople?: NameCount[];
    topPlaces?: NameCount[];
    topOrganizations?: NameCount[];
  };
  [result: string]: unknown;
}

export interface NameCount {
  text: string;
  count: number;
  id?: string;
}

export interface ChapterCritique {
  chapter?: number;
  chapterTitle?: string;
  critique?: string;
  summary?: string;
  bestQuote?: string;
  sourceText?: string;
  entities?: string[];
  [field: string]: unknown;
}
