import { isRecord } from "../../../model/isRecord";
import type { ChapterCritique } from "../../../services/records/manuscriptAnalysis";
import { readNumber } from "../readValues";

/** The chapters that any of these lists knows, each once, in their order. The first lists count most. */
export function chapterTimelineCritiques(sources: readonly unknown[]): ChapterCritique[] {
  const chapters = new Map<number, ChapterCritique>();
  for (const source of sources) {
    if (!Array.isArray(source)) continue;
    source.forEach((entry: unknown, index) => {
      if (!isRecord(entry)) return;
      const chapter = readNumber(entry.chapter) ?? index + 1;
      const known = chapters.get(chapter);
      // Of two accounts of a chapter the one that names more people and things wins.
      if (known && countEntities(entry) <= countEntities(known)) return;
      const chapterTitle = entry.chapterTitle ?? known?.chapterTitle;
      chapters.set(chapter, { ...known, ...entry, chapter, chapterTitle } as ChapterCritique);
    });
  }
  return [...chapters.values()].sort((a, b) => a.chapter! - b.chapter!);
}

const countEntities = ({ entities }: { entities?: unknown }) =>
  Array.isArray(entities) ? entities.length : 0;
