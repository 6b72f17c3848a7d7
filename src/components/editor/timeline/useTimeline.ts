import { useCallback, useEffect, useMemo, useState } from "react";
import type { BookRecord } from "../../../services/records/bookRecord";
import type { StoryLink, StoryNode } from "../graph/readStory";
import { timelineEntries, viewTimeline } from "./timelineEntries";
import { readTimelineUnits } from "./timelineUnits";

export const SHORTEST_STEP_S = 0.25;
export const LONGEST_STEP_S = 30;

export type Timeline = ReturnType<typeof useTimeline>;

interface Story {
  nodes: readonly StoryNode[];
  links: readonly StoryLink[];
}

/** Replays the book page by page or chapter by chapter; `start` runs from 0 to 1. */
export function useTimeline(book: BookRecord, { nodes, links }: Story, start: number) {
  const { pageCount, pageCritiques, pageEntityMentions, chapterCritiques } = book;
  const analysed = book.manuscriptAnalysis?.chapterCritiques;
  const criticised = book.manuscriptAnalysis?.fullCritique?.chapterCritiques;
  // By its parts, since the record itself changes with every note that is moved.
  const units = useMemo(() => {
    const chapterLists = [chapterCritiques, analysed, criticised];
    return readTimelineUnits({ pageCount, pageCritiques, pageEntityMentions, chapterLists });
  }, [pageCount, pageCritiques, pageEntityMentions, chapterCritiques, analysed, criticised]);
  const entries = useMemo(() => timelineEntries(nodes, units), [nodes, units]);

  const firstPositions = useMemo(
    () => new Map(entries.map(({ id, firstPosition }) => [id, firstPosition])),
    [entries],
  );

  const { count } = units;
  const [wantedPosition, setWantedPosition] = useState(() =>
    // Title pages name nobody, and the map would be empty.
    Math.max(1 + Math.round(start * (count - 1)), findFirstMeeting(links, firstPositions)),
  );
  const [wantsToPlay, setWantsToPlay] = useState(false);
  const [stepSeconds, setStepSeconds] = useState(2);
  const position = Math.min(wantedPosition, count);
  const isPlaying = wantsToPlay && count > 1;

  useEffect(() => {
    if (!isPlaying) return;
    const timer = setTimeout(() => {
      if (position < count) setWantedPosition(position + 1);
      else setWantsToPlay(false);
    }, stepSeconds * 1000);
    return () => clearTimeout(timer);
  }, [isPlaying, position, count, stepSeconds]);

  const view = useMemo(() => viewTimeline(entries, position), [entries, position]);
  // Not the position itself: most pages bring nothing new, and the map stays as it is.
  const latestPosition = view.visible.at(-1)?.firstPosition ?? 0;
  const isIntroduced = useCallback(
    ({ id }: StoryNode) => units.mode === "none" || firstPositions.get(id)! <= latestPosition,
    [units, firstPositions, latestPosition],
  );
  const progressOf = useCallback(
    ({ id }: StoryNode) => (count > 1 ? (firstPositions.get(id)! - 1) / (count - 1) : 0.5),
    [firstPositions, count],
  );

  return {
    units,
    isIntroduced,
    /** How far into the book a node appears, from 0 to 1. */
    progressOf,
    position,
    /** How much of the book has been told, from 0 to 1. */
    progress: count > 1 ? (position - 1) / (count - 1) : 1,
    isPlaying,
    stepSeconds,
    view,
    goTo(next: number) {
      setWantsToPlay(false);
      setWantedPosition(next);
    },
    togglePlaying() {
      if (!isPlaying && position === count) setWantedPosition(1);
      setWantsToPlay(!isPlaying);
    },
    setStepSeconds(seconds: number) {
      setStepSeconds(Math.max(SHORTEST_STEP_S, Math.min(LONGEST_STEP_S, seconds)));
    },
  };
}

/** Where the first two notes that are joined have both appeared. */
function findFirstMeeting(
  links: readonly StoryLink[],
  firstPositions: ReadonlyMap<string, number>,
) {
  const meetings = links.map(({ source, target }) =>
    Math.max(firstPositions.get(source) ?? Infinity, firstPositions.get(target) ?? Infinity),
  );
  const first = meetings.reduce((least, meeting) => Math.min(least, meeting), Infinity);
  return Number.isFinite(first) ? first : 1;
}
