/*
 * Hands out the book's world map, remembers the last one it saw, and logs the size of the data
 * when the map changes.
 */
import { useEffect, useEffectEvent, useState } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import type { WorldMapData } from "../../services/worldMapData";

/** The book's world map. Should the book lose it while the screen is open, the last one stays. */
export function useWorldMapData(book: BookRecord): WorldMapData | undefined {
  const current = book.manuscriptAnalysis?.worldMap;
  const [latest, setLatest] = useState(current);
  // Setting state while rendering makes React render again at once; the comparison ends this,
  // since both are then the same object.
  if (current && current !== latest) setLatest(current);

  // As an effect event it reads the current book without repeating the log for changes elsewhere
  // in it.
  const logData = useEffectEvent((worldMap: WorldMapData | undefined) => {
    const canonical = book.manuscriptAnalysis?.worldAnalysisCanonical;
    console.info("[WorldMap-diagnostic] data on open", {
      hasWorldMap: Boolean(worldMap),
      worldMapKeys: worldMap ? Object.keys(worldMap) : null,
      nodeCount: worldMap?.nodes?.length ?? "no nodes array",
      linkCount: worldMap?.links?.length ?? "no links array",
      hasCanonical: Boolean(canonical),
      canonicalEntityCount: Array.isArray(canonical?.entities)
        ? canonical.entities.length
        : "no canonical entities",
      bookFresh: book.isHydrated,
    });
  });
  useEffect(() => logData(current), [current]);
  return current ?? latest;
}
