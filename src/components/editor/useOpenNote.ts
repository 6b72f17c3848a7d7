/*
 * Joins the selected id, its opening progress and the text of its note into one object for
 * drawing. The note is looked up by the id that is still on show, so it can be drawn while
 * closing.
 */
import { useMemo } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import type { WorldMapData } from "../../services/worldMapData";
import type { OpenNote } from "./drawing/MapPainter";
import { tellNoteStory } from "./drawing/noteStory";
import { countConnections, type StoryGraph } from "./graph/buildGraph";
import type { StoryNode } from "./graph/readStory";
import { useOpenProgress } from "./useOpenProgress";

interface ShownNote extends OpenNote {
  node: StoryNode;
}

/** The selected note, also while it closes. Null when there is none on the map. */
export function useOpenNote(
  selectedId: string | null,
  graph: StoryGraph,
  worldMap: WorldMapData | undefined,
  book: BookRecord,
): ShownNote | null {
  const { id, progress } = useOpenProgress(selectedId);
  const node = graph.nodes.find((candidate) => candidate.id === id);
  const details = worldMap?.details;
  // Kept apart from the progress, so that the story is not told anew for each frame of the
  // opening. Characters get none; a note without links counts 0 connections.
  const story = useMemo(() => {
    if (!node || node.type === "Character") return null;
    const connections = countConnections(graph.links).get(node.id) ?? 0;
    return tellNoteStory(node, details?.[node.id], book, connections);
  }, [node, graph, details, book]);
  return useMemo(
    () => (node ? { id: node.id, node, progress, story } : null),
    [node, progress, story],
  );
}
