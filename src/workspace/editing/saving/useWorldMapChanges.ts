/*
 * Keeps one WorldMapChanges per open book and ties it to the window's beforeunload event until the
 * book changes or the component unmounts.
 */
import { useEffect, useMemo } from "react";
import type { ScreenPartProps } from "../screenParts";
import { WorldMapChanges } from "./WorldMapChanges";

export function useWorldMapChanges({ openBook, session }: ScreenPartProps): WorldMapChanges {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the session follows below.
  const changes = useMemo(() => new WorldMapChanges(openBook, session), [openBook]);
  // Assigned on each render, so a renewed session reaches the same object.
  changes.session = session;
  useEffect(() => {
    window.addEventListener("beforeunload", changes.holdClosingWindow);
    return () => {
      window.removeEventListener("beforeunload", changes.holdClosingWindow);
      changes.end();
    };
  }, [changes]);
  return changes;
}
