import { NODE_TYPES, type NodeType } from "../graph/nodeTypes";
import type { StoryNode } from "../graph/readStory";
import {
  findTimelineEntities,
  readTimelineName,
  readTimelineText,
  type TimelineName,
  timelineTextMentionsName,
} from "./timelineNames";
import type { TimelineUnits } from "./timelineUnits";

/** When a note comes into the story. */
export interface TimelineEntry {
  id: string;
  name: string;
  type: NodeType;
  /** The page or chapter, from 1, where it also stands when the text never names it. */
  firstPosition: number;
  hasKnownFirstPosition: boolean;
}

/** An entry for every node, in the order in which they appear. */
export function timelineEntries(
  nodes: readonly StoryNode[],
  timeline: TimelineUnits,
): TimelineEntry[] {
  const findFirst = firstMentionFinder(timeline);
  return nodes
    .map(({ id, name, type }) => {
      const first = findFirst(readTimelineName(name));
      const hasKnownFirstPosition = first !== null;
      return { id, name, type, firstPosition: first ?? 1, hasKnownFirstPosition };
    })
    .sort((a, b) => a.firstPosition - b.firstPosition || a.name.localeCompare(b.name));
}

export interface TimelineView {
  visible: TimelineEntry[];
  latest: TimelineEntry[];
  countsByType: Record<NodeType, number>;
}

const LATEST_COUNT = 8;

/** What has appeared up to `position`. */
export function viewTimeline(entries: readonly TimelineEntry[], position: number): TimelineView {
  const visible = entries.filter((entry) => entry.firstPosition <= position);
  const latest = visible
    .toSorted((a, b) => b.firstPosition - a.firstPosition || a.name.localeCompare(b.name))
    .slice(0, LATEST_COUNT);
  const countsByType = Object.fromEntries(
    NODE_TYPES.map((type) => [type, visible.filter((entry) => entry.type === type).length]),
  ) as Record<NodeType, number>;
  return { visible, latest, countsByType };
}

/**
 * Books name the same few hundred people and things on page after page, so each name is compared
 * once, in the order of the pages, and a chapter's text is only read where no name was found before.
 */
function firstMentionFinder({ units }: TimelineUnits): (name: TimelineName) => number | null {
  const firstPositions = new Map<string, number>();
  units.forEach(({ entities }, index) => {
    for (const entity of entities) {
      if (!firstPositions.has(entity)) firstPositions.set(entity, index + 1);
    }
  });
  const entities = [...firstPositions].map(([entity, position]) => ({
    name: readTimelineName(entity),
    position,
  }));
  const texts = units.map(({ account, sourceText }) =>
    readTimelineText(`${account} ${sourceText}`),
  );
  return (name) => {
    const [named] = findTimelineEntities(entities, name);
    const before = texts.slice(0, named ? named.position - 1 : undefined);
    const told = before.findIndex((text) => timelineTextMentionsName(text, name));
    return told >= 0 ? told + 1 : (named?.position ?? null);
  };
}
