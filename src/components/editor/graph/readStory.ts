import { isRecord } from "../../../model/isRecord";
import type { WorldMapData } from "../../../services/worldMapData";
import { readNumber, readRecords, readText } from "../readValues";
import { type NodeType, normalizeNodeType } from "./nodeTypes";
import { classifyRelationship, type RelationshipCategory } from "./relationships";

/** A person, place or thing of the story. */
export interface StoryNode {
  id: string;
  name: string;
  type: NodeType;
  /** A node without a type of its own appears in the timeline only. */
  isTyped: boolean;
  x?: number;
  y?: number;
  originalConnectionCount?: number;
}

/** A relationship, with the ids of its ends. */
export interface StoryLink {
  source: string;
  target: string;
  label: string;
  category: RelationshipCategory;
  /** Another link leads back, and that one bears the sign of both. */
  isSecondOfPair: boolean;
}

export function readNodes(nodes: WorldMapData["nodes"]): StoryNode[] {
  const byId = new Map<string, StoryNode>();
  for (const node of readRecords(nodes)) {
    const id = readText(node.id);
    const type = readText(node.type);
    if (byId.has(id)) continue;
    byId.set(id, {
      id,
      name: readText(node.name),
      type: normalizeNodeType(type),
      isTyped: type !== "",
      x: readNumber(node.x),
      y: readNumber(node.y),
      originalConnectionCount: readNumber(node.originalConnectionCount),
    });
  }
  return [...byId.values()];
}

export function readLinks(links: WorldMapData["links"]): StoryLink[] {
  const ends = readRecords(links).map(({ source, target, label }) => ({
    source: readEnd(source),
    target: readEnd(target),
    label: readText(label),
  }));
  const ways = new Set(ends.map(({ source, target }) => wayKey(source, target)));
  return ends.map((link) => ({
    ...link,
    category: classifyRelationship(link.label),
    isSecondOfPair: link.source > link.target && ways.has(wayKey(link.target, link.source)),
  }));
}

const wayKey = (source: string, target: string) => JSON.stringify([source, target]);

const readEnd = (end: unknown) => readText(isRecord(end) ? end.id : end);
