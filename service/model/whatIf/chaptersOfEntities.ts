import { escapeRegExp } from "../../../src/model/escapeRegExp";
import type { StoryEntity } from "../../analysis/entities/StoryEntity";
import type { ManuscriptParagraph } from "../../analysis/text/readManuscript";

interface Chapters {
  /** The titles that say more than a number, as "3 The Lade". */
  titles: string[];
  /** Those that name an entity, as "1–4, 7, Epilogue"; empty for none. */
  listOf(entity: StoryEntity): string;
}

export const namesOf = ({ name, forms, joinedForms = [] }: StoryEntity): string[] => [
  ...new Set([name, ...forms, ...joinedForms]),
];

export function chaptersOfEntities(
  paragraphs: readonly ManuscriptParagraph[],
  entities: readonly StoryEntity[],
): Chapters {
  const titles: string[] = [];
  const chaptersOf = new Map(entities.map((entity) => [entity, new Set<number>()]));
  const chaptersByName = new Map(
    entities.flatMap((entity) => namesOf(entity).map((name) => [name, chaptersOf.get(entity)])),
  );
  const anyName = matchAny([...chaptersByName.keys()]);
  for (const { text, chapterTitle } of paragraphs) {
    if (chapterTitle) titles.push(chapterTitle);
    // What stands before the first one is in no chapter.
    else if (titles.length > 0)
      for (const [name] of text.matchAll(anyName)) chaptersByName.get(name)?.add(titles.length - 1);
  }
  const labels = labelChapters(titles);
  return {
    titles: titles.flatMap((title, index) => {
      const label = labels[index] ?? "";
      const rest = title.replace(/^chapter\s+|[.:]$/gi, "");
      if (rest === label) return [];
      return rest.startsWith(label) ? rest : `${label} ${rest}`;
    }),
    listOf: (entity) => listStretches(labels, chaptersOf.get(entity)),
  };
}

/** The longest name counts. Without names, nothing is found. */
function matchAny(names: readonly string[]): RegExp {
  const longestFirst = names.toSorted((a, b) => b.length - a.length);
  const anyOf = longestFirst.map(escapeRegExp).join("|") || "(?!)";
  return new RegExp(`(?<!\\p{L})(?:${anyOf})(?!\\p{L})`, "gu");
}

const NUMBER = /^(?:chapter\s+([\p{L}\d-]+)|(\d+|[IVXLC]+)(?=[.:]|$))/iu;

/** As the author counts them, or in their order where the titles have no numbers. */
function labelChapters(titles: readonly string[]): string[] {
  const numbers = titles.map((title) => {
    const [, afterWord, alone] = NUMBER.exec(title) ?? [];
    return afterWord ?? alone;
  });
  const isNumbered = numbers.some(Boolean);
  return titles.map((title, index) => numbers[index] ?? (isNumbered ? title : `${index + 1}`));
}

function listStretches(labels: readonly string[], chapters = new Set<number>()): string {
  const starts = [...chapters].filter((index) => !chapters.has(index - 1));
  const stretches = starts.map((start) => {
    let end = start;
    while (chapters.has(end + 1)) end++;
    return start === end ? labels[start] : `${labels[start]}–${labels[end]}`;
  });
  return stretches.join(", ");
}
