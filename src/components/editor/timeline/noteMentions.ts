/*
 * Counts the pages or chapters that speak of a note, by the entities listed there or by the words
 * of the account, and puts the number in a phrase.
 */
import {
  findTimelineEntities,
  readTimelineName,
  readTimelineText,
  timelineTextMentionsName,
} from "./timelineNames";
import type { TimelineUnits } from "./timelineUnits";

/** Where in the book the selected note is spoken of, in a few words. */
export function selectedMentionSummary(name: string, { mode, units }: TimelineUnits): string {
  const key = readTimelineName(name);
  // The same entity may return in many units; the set has each text prepared and compared once.
  const texts = new Set(units.flatMap(({ entities }) => entities));
  const entities = [...texts].map((text) => ({ text, name: readTimelineName(text) }));
  // The match is made over the whole book: where "Ai" is listed anywhere, "Cain" does not count
  // for it.
  const ownTexts = new Set(findTimelineEntities(entities, key).map(({ text }) => text));
  const { length: count } = units.filter(
    (unit) =>
      unit.entities.some((entity) => ownTexts.has(entity)) ||
      timelineTextMentionsName(readTimelineText(unit.account), key),
  );
  const unit = mode === "chapter" ? "chapter" : "page";
  if (count === 0) return `No ${unit} mentions found`;
  return `Mentioned ${mode === "chapter" ? "in" : "on"} ${count} ${unit}s`;
}
