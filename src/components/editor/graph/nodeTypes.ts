/** The kinds of notes, in the order in which they are listed everywhere. */
export const NODE_TYPES = ["Character", "Location", "Item", "Concept", "Organization"] as const;

export type NodeType = (typeof NODE_TYPES)[number];

/** The colour of a note at its upper edge. */
export const NODE_COLORS: Record<NodeType, string> = {
  Character: "#FEF3C7",
  Location: "#D1FAE5",
  Item: "#FCE7F3",
  Concept: "#DBEAFE",
  Organization: "#EDE9FE",
};

/** The colour at its lower edge and around it. */
export const NODE_BORDER_COLORS: Record<NodeType, string> = {
  Character: "#FDE68A",
  Location: "#A7F3D0",
  Item: "#F9A8D4",
  Concept: "#BFDBFE",
  Organization: "#DDD6FE",
};

/** What the analysis calls by another name counts as a concept. */
export function normalizeNodeType(type: string): NodeType {
  const word = type.toLowerCase();
  return NODE_TYPES.find((known) => known.toLowerCase() === word) ?? "Concept";
}
