/*
 * Turns the connections of a note, its importance or the mean of both into a size factor.
 * `nodeSizeScaleById` gathers the raw values and spreads them between the smallest and the largest
 * of the graph, so one added note can change the size of others. `importanceOf` reads the
 * importance from details of unchecked shape.
 */
import { isRecord } from "../../../model/isRecord";
import type { WorldMapData } from "../../../services/worldMapData";
import { readNumber } from "../readValues";
import { countConnections, type StoryGraph } from "./buildGraph";

export type NodeSizeMode = "uniform" | "connections" | "importance" | "relevance";

export const NODE_SIZE_MODE_OPTIONS: { value: NodeSizeMode; label: string; hint: string }[] = [
  { value: "uniform", label: "Uniform", hint: "All notes the same size" },
  { value: "connections", label: "Connections", hint: "Larger for more-connected nodes" },
  { value: "importance", label: "Importance", hint: "Larger for plot-critical nodes" },
  { value: "relevance", label: "Relevance", hint: "Composite of connections and importance" },
];

/**
 * The least value gets 0.65, the greatest 0.65 + 1.1 = 1.75.
 */
const SMALLEST_SCALE = 0.65;
const SCALE_RANGE = 1.1;
const ROLE_IMPORTANCE = new Map<unknown, number>([
  ["Major", 8],
  ["Minor", 4],
]);

/** The size of each note as a factor, by node id. Notes that are missing have the factor 1. */
export function nodeSizeScaleById(
  { nodes, links }: StoryGraph,
  mode: NodeSizeMode,
  details: WorldMapData["details"],
): Map<string, number> {
  if (mode === "uniform") return new Map();
  const counts = countConnections(links);
  const values = nodes.map((node) => {
    const connections = node.originalConnectionCount ?? counts.get(node.id) ?? 0;
    if (mode === "connections") return connections;
    // Without a score or a known role, importance is twice the connections: a note with 2
    // connections then has (2 + 4) / 2 = 3 for relevance.
    const importance = importanceOf(details?.[node.id]) ?? connections * 2;
    return mode === "importance" ? importance : (connections + importance) / 2;
  });
  const smallest = Math.min(...values);
  const range = Math.max(...values) - smallest;
  return new Map(
    nodes.map(({ id }, index) => {
      // Equal values would mean a division by zero, so the notes take the middle: 0.65 + 0.5 * 1.1
      // = 1.2.
      const share = range < 1e-6 ? 0.5 : (values[index]! - smallest) / range;
      return [id, SMALLEST_SCALE + share * SCALE_RANGE];
    }),
  );
}

function importanceOf(detail: unknown): number | undefined {
  if (!isRecord(detail)) return undefined;
  return readNumber(detail.importanceScore) ?? ROLE_IMPORTANCE.get(detail.role);
}
