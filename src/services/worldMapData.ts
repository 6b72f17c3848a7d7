/** The story's people, places and things with their relationships, as the book's analysis holds them. */
export interface WorldMapData {
  /** Absent when the book has no world map. */
  nodes?: WorldMapNode[];
  links?: WorldMapLink[];
  /** By node id; entries may be missing. */
  details?: Record<string, WorldMapNodeDetail>;
  /** Where the author left each note, by node id. Empty when no arrangement is saved. */
  nodePositions?: Record<string, WorldMapPosition>;
  viewTransform?: WorldMapCamera;
  timeline?: WorldMapEvent[];
  /** Holds the story events when `timeline` is absent. */
  events?: WorldMapEvent[];
  /** Its links, relationships and events tell who is named on which pages, and no more. */
  isToldByPages?: true;
}

export interface WorldMapNode {
  id: string;
  name?: string;
  /** "Character", "Location", "Item", "Concept", "Organization" or another word, in any letter case. */
  type?: string;
  x?: number;
  y?: number;
  originalConnectionCount?: number;
}

/** The ends may name nodes that no longer exist. */
export interface WorldMapLink {
  source: string | { id: string };
  target: string | { id: string };
  label?: string;
}

/** In the map's own units, which the camera scales to pixels. */
export interface WorldMapPosition {
  x: number;
  y: number;
}

/** `k` is the zoom factor; a point p of the map is drawn at p·k + (x, y), in pixels. */
export interface WorldMapCamera {
  k: number;
  x: number;
  y: number;
}

/** A change of the arrangement, with the changed parts only. An empty map clears every saved position. */
export interface WorldMapCameraUpdate {
  nodePositions?: Record<string, WorldMapPosition>;
  viewTransform?: WorldMapCamera;
}

export interface WorldMapEvent {
  /** How far into the book, in percent. */
  progress?: number;
  type?: string;
  summary?: string;
  involvedCharacterIds?: string[];
}

/** What the analysis found out about one node. Older analyses keep fields of the inner records flat. */
export interface WorldMapNodeDetail extends WorldMapAppearance, WorldMapTastes {
  id?: string;
  /** "Major", "Minor" or free wording. */
  role?: string;
  description?: string;
  summary?: string;
  significance?: string;
  traits?: TextOrList;
  importanceScore?: number;
  relationships?: WorldMapRelationship[];
  aliases?: string[];
  age?: string | number;
  sex?: string;
  nationality?: string;
  ethnicity?: string;
  dateOfBirth?: string | number;
  avatarUrl?: string;
  appearance?: string | WorldMapAppearance;
  personality?: WorldMapPersonality;
  trivia?: WorldMapTastes;
  interests?: TextOrList;
  orientation?: string;
  iqLevel?: string | number;
  alignment?: string;
  mbti?: string;
  relationshipStatus?: string;
}

/** Analyses write a list of one now and then as the bare text. */
export type TextOrList = string | string[];

export interface WorldMapRelationship {
  targetName?: string;
  type?: string;
  description?: string;
  strength?: number;
}

export interface WorldMapAppearance {
  height?: string | number;
  weight?: string | number;
  hair?: string;
  style?: string;
}

export interface WorldMapPersonality {
  traits?: TextOrList;
  interests?: TextOrList;
  orientation?: string;
  iqLevel?: string | number;
  alignment?: string;
  mbti?: string;
  relationshipStatus?: string;
}

export interface WorldMapTastes {
  likes?: TextOrList;
  dislikes?: TextOrList;
  favoriteFoods?: TextOrList;
  allergies?: TextOrList;
}
