import { useMemo, useRef, useState } from "react";
import type { FindMatch } from "./findInDocument";

interface FindReplaceState<Match> {
  isOpen: boolean;
  /** Whether the panel opens with its row for replacing. */
  replaceMode: boolean;
  /** What the panel starts with. */
  searchText: string;
  /** Counts how often the panel was asked for. */
  openings: number;
  matches: readonly Match[];
  currentIndex: number;
}

/** Whether the find panel is open, what it starts with, and what was found last. */
export function useFindReplace<Match = FindMatch>() {
  const [state, setState] = useState<FindReplaceState<Match>>({
    isOpen: false,
    replaceMode: false,
    searchText: "",
    openings: 0,
    matches: [],
    currentIndex: 0,
  });
  // Steps answer at once, also several in a row.
  const latest = useRef(state);
  const operations = useMemo(() => {
    const change = (changes: Partial<FindReplaceState<Match>>) => {
      latest.current = { ...latest.current, ...changes };
      setState(latest.current);
    };
    const open = (replaceMode: boolean, selectedText = "") =>
      change({
        isOpen: true,
        replaceMode,
        searchText: selectedText || latest.current.searchText,
        openings: latest.current.openings + 1,
        matches: [],
        currentIndex: 0,
      });
    const step = (by: number) => {
      const { matches, currentIndex } = latest.current;
      if (matches.length === 0) return 0;
      const index = (currentIndex + by + matches.length) % matches.length;
      change({ currentIndex: index });
      return index;
    };
    return {
      openFind: (selectedText?: string) => open(false, selectedText),
      openReplace: (selectedText?: string) => open(true, selectedText),
      /** The next time, the panel starts with the text that was looked for last. */
      close: (lastSearchText = "") =>
        change({ isOpen: false, searchText: lastSearchText || latest.current.searchText }),
      setMatches: (matches: readonly Match[], index = 0) =>
        change({
          matches,
          currentIndex: Math.max(0, Math.min(index, matches.length - 1)),
        }),
      goToNextMatch: () => step(1),
      goToPreviousMatch: () => step(-1),
      getCurrentMatch: (): Match | null =>
        latest.current.matches[latest.current.currentIndex] ?? null,
    };
  }, []);
  return { state, ...operations };
}
