import { useMemo, useSyncExternalStore } from "react";
import type { StoryPages } from "../../../plugins/storyPages/StoryPages";
import type { BookRecord } from "../../../services/records/bookRecord";

/** The book with what the editor's own pages tell of its story; null until they have been searched. */
export function useBookOnPages(
  book: BookRecord,
  { subscribe, getSnapshot }: StoryPages,
): BookRecord | null {
  const told = useSyncExternalStore(subscribe, getSnapshot);
  const { manuscriptAnalysis } = book;
  const { worldMap } = manuscriptAnalysis ?? {};
  // The record changes with every note that is moved, and its parts must not: they arrange the map anew.
  const details = useMemo(() => {
    const known = Object.entries(worldMap?.details ?? {});
    return Object.fromEntries(
      known.map(([id, detail]) => [id, { ...detail, relationships: told?.relationships.get(id) }]),
    );
  }, [worldMap?.details, told]);
  if (!told) return told === null ? null : book;
  const { pageCount, pageEntityMentions, links } = told;
  return {
    ...book,
    pageCount,
    pageEntityMentions,
    ...(worldMap?.isToldByPages && {
      manuscriptAnalysis: { ...manuscriptAnalysis, worldMap: { ...worldMap, links, details } },
    }),
  };
}
