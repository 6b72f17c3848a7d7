import type { AnalysisCharacter } from "../../services/records/manuscriptAnalysis";
import type { WorldMapNode, WorldMapNodeDetail } from "../../services/worldMapData";

/** Somebody or something that the story tells of, with the names by which the text calls it. */
export interface AnalysisEntity {
  id: string;
  canonicalName: string;
  aliases: string[];
  /** "Character", "Location", "Organization", "Item", "Concept" or another word, in any letter case. */
  type: string;
  character?: AnalysisCharacter;
  graphNode?: WorldMapNode;
  detail?: WorldMapNodeDetail;
  summary?: string;
  avatarUrl?: string;
  /** How often the text names it by its canonical name. */
  mentionCount?: number;
  /** What is looked for in the text, the longest name first. */
  matchPatterns: string[];
  /** What begins like one of them and means something else: "Will you". */
  otherPhrases?: string[];
}

export interface AnalysisEntityIndex {
  /** By lower-cased name. Of several with the same name it is the last one. */
  entityMap: ReadonlyMap<string, AnalysisEntity>;
  /** Characters first, then what only the world map knows. */
  entityList: readonly AnalysisEntity[];
  entityById: ReadonlyMap<string, AnalysisEntity>;
}

export const isCharacterType = (type: string | undefined) => type?.toLowerCase() === "character";

/** Analyses leave the id out now and then. */
export const getCharacterId = ({ id, name = "" }: AnalysisCharacter) =>
  id || `char-${name.toLowerCase()}`;

export const getNodeId = ({ id, name = "" }: Partial<WorldMapNode>) =>
  id || `node-${name.toLowerCase()}`;
