import type { WorldMapPosition } from "../../../services/worldMapData";
import type { NodeType } from "./nodeTypes";
import type { StoryLink, StoryNode } from "./readStory";
import { startPosition } from "./startPosition";

/** What the map shows: the notes that are joined to another one, and their links. */
export interface StoryGraph {
  nodes: GraphNode[];
  links: StoryLink[];
  /** The notes that would be shown if a partner were. */
  orphaned: OrphanedNode[];
}

export interface GraphNode extends StoryNode {
  /** Where it begins if it never had a place. */
  start: WorldMapPosition;
}

export interface OrphanedNode {
  id: string;
  name: string;
  type: NodeType;
  /** In the whole book. */
  originalConnectionCount: number;
}

interface GraphChoice {
  isShown: (node: StoryNode) => boolean;
  /** How far into the book a node appears, from 0 to 1. */
  progressOf: (node: StoryNode) => number;
}

const EVERYTHING: GraphChoice = { isShown: () => true, progressOf: () => 0.5 };

export function buildGraph(
  nodes: readonly StoryNode[],
  links: readonly StoryLink[],
  { isShown, progressOf }: GraphChoice = EVERYTHING,
): StoryGraph {
  const shown = nodes.filter((node) => node.isTyped && isShown(node));
  const shownIds = new Set(shown.map(({ id }) => id));
  const drawnLinks = links.filter(
    ({ source, target }) => shownIds.has(source) && shownIds.has(target),
  );
  const linkedIds = new Set(drawnLinks.flatMap(({ source, target }) => [source, target]));
  const counts = countConnections(links);
  return {
    nodes: shown.flatMap((node, index) => {
      if (!linkedIds.has(node.id)) return [];
      const place = { index, count: shown.length, progress: progressOf(node) };
      return [{ ...node, start: startPosition(node, place) }];
    }),
    links: drawnLinks,
    orphaned: shown
      .filter(({ id }) => !linkedIds.has(id))
      .map(({ id, name, type }) => ({
        id,
        name,
        type,
        originalConnectionCount: counts.get(id) ?? 0,
      })),
  };
}

/** The number of links at each node. One that leads back to its own note counts once. */
export function countConnections(
  links: Iterable<Pick<StoryLink, "source" | "target">>,
): Map<string, number> {
  const counts = new Map<string, number>();
  for (const { source, target } of links) {
    for (const id of new Set([source, target])) counts.set(id, (counts.get(id) ?? 0) + 1);
  }
  return counts;
}
