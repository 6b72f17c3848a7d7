/** In the order of the key. */
export const RELATIONSHIP_CATEGORIES = [
  "positive",
  "negative",
  "neutral",
  "influence",
  "organizational",
  "romantic",
] as const;

export type RelationshipCategory = (typeof RELATIONSHIP_CATEGORIES)[number];

export const RELATIONSHIP_LABELS: Record<RelationshipCategory, string> = {
  positive: "Positive",
  negative: "Negative",
  neutral: "Neutral",
  influence: "Influence / Drives",
  organizational: "Organizational",
  romantic: "Romantic",
};

export const RELATIONSHIP_COLORS: Record<RelationshipCategory, string> = {
  positive: "#10B981",
  negative: "#EF4444",
  neutral: "#9CA3AF",
  influence: "#3B82F6",
  organizational: "#A855F7",
  romantic: "#EC4899",
};

/** Dashes and gaps of the lines in the key. On the map all lines are solid. */
export const RELATIONSHIP_DASH: Record<RelationshipCategory, number[]> = {
  positive: [],
  negative: [6, 4],
  neutral: [3, 3],
  influence: [6, 4],
  organizational: [2, 3],
  romantic: [],
};

/** Whole words that tell what a relationship is. The first line that finds one decides. */
const TELLING_WORDS: [RelationshipCategory, RegExp][] = [
  ["romantic", /\b(love|romantic|kiss|dating|spouse|partner|affair|marry|married)\b/],
  ["negative", /\b(hate|enemy|enemies|rival|rivalry|conflict|fight|feud|strained|kill\w*)\b/],
  ["influence", /\b(influence|inspire|drives|motivates|leads|mentor|driven|inspired|seeks)\b/],
  ["organizational", /\b(works?|employ|employed|found\w*|head\w*|member|host|lead\w*|role)\b/],
  ["positive", /\b(friend|ally|allies|support|trust|helpful|approval|positive)\b/],
];

export function classifyRelationship(label: string): RelationshipCategory {
  const text = label.toLowerCase();
  return TELLING_WORDS.find(([, words]) => words.test(text))?.[0] ?? "neutral";
}
