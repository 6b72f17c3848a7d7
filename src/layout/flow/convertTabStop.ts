/*
 * Turns a stored tab stop into the one that the layout uses; the position stays in twips.
 */
import type { TabStop } from "../../model/formatting";
import type { FlowTabStop } from "./flowBlock";

export function convertTabStop({ alignment, position, leader }: TabStop): FlowTabStop {
  const stop: FlowTabStop = { val: mapTabAlignment(alignment), pos: position };
  // Looking the leader up in the list also narrows its type; an unknown one is left out.
  const knownLeader = TAB_LEADERS.find((known) => known === leader);
  if (knownLeader) stop.leader = knownLeader;
  return stop;
}

const TAB_LEADERS = ["none", "dot", "hyphen", "underscore", "heavy", "middleDot"] as const;

const TAB_ALIGNMENTS = new Map<string, FlowTabStop["val"]>([
  ["right", "end"],
  ["end", "end"],
  ["center", "center"],
  ["decimal", "decimal"],
  ["bar", "bar"],
  ["clear", "clear"],
]);

/**
 * Whatever the map lacks, such as "num", becomes "start".
 */
export const mapTabAlignment = (alignment: string) => TAB_ALIGNMENTS.get(alignment) ?? "start";
