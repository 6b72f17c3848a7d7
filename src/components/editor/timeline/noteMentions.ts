import {
  readTimelineName,
  readTimelineText,
  timelineEntityMatchesNode,
  timelineTextMentionsName,
} from "./timelineNames";
import type { TimelineUnits } from "./timelineUnits";

/** Where in the book the selected note is spoken of, in a few words. */
export function selectedMentionSummary(name: string, { mode, units }: TimelineUnits): string {
  const isChapterwise = mode === "chapter";
  const where = isChapterwise
    ? selectedChapterMentions(name, units)
    : highlightedPages(name, units);
  if (isChapterwise) {
    return where.length ? `Mentioned in ${where.length} chapters` : "No chapter mentions found";
  }
  return where.length ? `Mentioned on ${where.length} pages` : "No page mentions found";
}

function highlightedPages(name: string, pages: TimelineUnits["units"]): number[] {
  const key = name.toLowerCase();
  const isNamed = (entity: string) => entity.includes(key) || key.includes(entity);
  return positionsWhere(pages, ({ entities }) =>
    entities.some((entity) => isNamed(entity.toLowerCase())),
  );
}

function selectedChapterMentions(name: string, chapters: TimelineUnits["units"]): number[] {
  const key = readTimelineName(name);
  return positionsWhere(
    chapters,
    ({ entities, account }) =>
      entities.some((entity) => timelineEntityMatchesNode(readTimelineName(entity), key)) ||
      timelineTextMentionsName(readTimelineText(account), key),
  );
}

const positionsWhere = (
  units: TimelineUnits["units"],
  isIt: (unit: TimelineUnits["units"][number]) => boolean,
) => units.flatMap((unit, index) => (isIt(unit) ? [index + 1] : []));
