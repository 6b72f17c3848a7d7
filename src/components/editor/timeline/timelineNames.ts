/** Words that are never used as a part of a name. */
const TIMELINE_NAME_STOPWORDS = new Set(
  "and the with from into onto chapter mr mrs miss ms dr sir lady lord van von de la".split(" "),
);

const PART_MIN_LENGTH = 4;

/** A name, prepared once for many comparisons. */
export interface TimelineName {
  /** Normalised; empty when nothing can be compared. */
  text: string;
  words: string[];
  /** The whole name and its telling parts. */
  aliases: string[];
}

/** A chapter's text, prepared likewise. */
export interface TimelineText {
  text: string;
  words: ReadonlySet<string>;
}

export function readTimelineName(name: string): TimelineName {
  const text = normalizeTimelineText(name);
  return { text, words: splitWords(text), aliases: getTimelineNameAliases(text) };
}

export function readTimelineText(content: string): TimelineText {
  const text = normalizeTimelineText(content);
  return { text, words: new Set(splitWords(text)) };
}

/** Those of the entities that are the one on the note: of its very name, else of one like it. */
export function findTimelineEntities<Entity extends { name: TimelineName }>(
  entities: readonly Entity[],
  node: TimelineName,
): Entity[] {
  const same = entities.filter(({ name }) => name.text === node.text);
  // "Ai" is a town, and no part of "Cain".
  return same.length > 0 && node.text
    ? same
    : entities.filter(({ name }) => timelineEntityMatchesNode(name, node));
}

/** Whether an entity that the analysis found in the text may be the one on the note. */
export function timelineEntityMatchesNode(entity: TimelineName, node: TimelineName): boolean {
  if (!entity.text || !node.text) return false;
  if (entity.text.includes(node.text) || node.text.includes(entity.text)) return true;
  return node.aliases.some((alias) => entity.words.some((word) => isSamePart(alias, word)));
}

export function timelineTextMentionsName(content: TimelineText, name: TimelineName): boolean {
  if (!content.text || !name.text) return false;
  const parts = name.aliases.filter((alias) => alias !== name.text);
  // The words first: looking for the whole name goes through the whole chapter.
  if (parts.some((part) => content.words.has(part))) return true;
  return name.text.length < PART_MIN_LENGTH
    ? content.words.has(name.text)
    : content.text.includes(name.text);
}

export function normalizeTimelineText(text: string): string {
  return text
    .toLowerCase()
    .normalize("NFD")
    .replace(/[\u0300-\u036F]/g, "")
    .replace(/[`’]/g, "'")
    .replace(/(?<=[\p{L}\p{N}])'s(?![\p{L}\p{N}])/gu, "")
    .replace(/[^\p{L}\p{M}\p{N}'\s-]/gu, " ")
    .replace(/\s+/g, " ")
    .trim();
}

export function getTimelineNameAliases(name: string): string[] {
  const text = normalizeTimelineText(name);
  const parts = splitWords(text).filter(
    (word) => word.length >= PART_MIN_LENGTH && !TIMELINE_NAME_STOPWORDS.has(word),
  );
  return [...new Set(text ? [text, ...parts] : [])];
}

const splitWords = (text: string) => text.split(/[\s-]+/).filter(Boolean);

function isSamePart(alias: string, word: string): boolean {
  if (alias === word) return true;
  const areLong = alias.length >= PART_MIN_LENGTH && word.length >= PART_MIN_LENGTH;
  return areLong && (alias.includes(word) || word.includes(alias));
}
