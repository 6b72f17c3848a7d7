import { pauseIfDue } from "../../../src/model/pauseIfDue";
import type { CodexFieldEdit, CodexState } from "../../../src/services/records/codex";
import { type StoryEntity, shownEntities } from "../../analysis/entities/StoryEntity";
import { type ManuscriptParagraph, readManuscript } from "../../analysis/text/readManuscript";
import type { Bookshelf } from "../../store/Bookshelf";

interface Interest {
  question: string;
  /** The entry that the author has open. */
  subjectId: unknown;
  notes: CodexState["fieldEdits"];
}

/** What a small model can take in besides the talk. Who matters least to the question is left out. */
const MOST_CHARS = 12_000;

/** The people, places and things of a book, with the author's notes and the chapters that name them. */
export async function describeStory(
  books: Bookshelf,
  bookId: string,
  { question, subjectId, notes }: Interest,
): Promise<string> {
  const entities = shownEntities((await books.readSupplement(bookId, "entities")) ?? []);
  const { docx } = await books.readText(bookId);
  const { paragraphs } = await readManuscript(docx, pauseIfDue);
  const { titles, chaptersOf } = findChapters(paragraphs, entities);
  const isAskedFor = (entity: StoryEntity) =>
    entity.id === subjectId || namesOf(entity).some((name) => question.includes(name));
  const byWeight = [...entities.filter(isAskedFor), ...entities.filter((one) => !isAskedFor(one))];
  let story = titles.length > 0 ? `The chapters: ${titles.join("; ")}` : "";
  for (const entity of byWeight) {
    const chapters = listStretches(titles, chaptersOf.get(entity));
    const line = `\n${describeEntity(entity, chapters, notes[entity.id])}`;
    if (story.length + line.length <= MOST_CHARS) story += line;
  }
  return story.trim();
}

const namesOf = ({ name, forms, joinedForms = [] }: StoryEntity) => [
  ...new Set([name, ...forms, ...joinedForms]),
];

/** The titles of the chapters, and of each entity the indices of those that name it. */
function findChapters(
  paragraphs: readonly ManuscriptParagraph[],
  entities: readonly StoryEntity[],
) {
  const titles: string[] = [];
  const chaptersOf = new Map(entities.map((entity) => [entity, new Set<number>()]));
  const named = new Map(
    entities.flatMap((entity) => namesOf(entity).map((name) => [name, chaptersOf.get(entity)])),
  );
  const names = [...named.keys()].sort((a, b) => b.length - a.length);
  const anyName = names.map((name) => name.replace(/[.*+?^${}()|[\]\\]/g, "\\$&")).join("|");
  const pattern = new RegExp(`(?<!\\p{L})(?:${anyName || "(?!)"})(?!\\p{L})`, "gu");
  for (const { text, startsChapter } of paragraphs) {
    if (startsChapter) titles.push(text.trim());
    // What stands before the first one is in no chapter.
    else if (titles.length > 0)
      for (const [name] of text.matchAll(pattern)) named.get(name)?.add(titles.length - 1);
  }
  // The author may ask about chapter 5 where the titles have no numbers.
  const haveNumbers = titles.some((title) => /chapter|\d/i.test(title));
  return {
    titles: haveNumbers ? titles : titles.map((title, index) => `${title} (chapter ${index + 1})`),
    chaptersOf,
  };
}

/** Reads like "The Lade to Proof; Slack Water". */
function listStretches(titles: readonly string[], chapters = new Set<number>()): string {
  const starts = [...chapters].filter((index) => !chapters.has(index - 1));
  const stretches = starts.map((start) => {
    let end = start;
    while (chapters.has(end + 1)) end++;
    return start === end ? titles[start] : `${titles[start]} to ${titles[end]}`;
  });
  return stretches.join("; ");
}

function describeEntity(
  entity: StoryEntity,
  chapters: string,
  edits: readonly CodexFieldEdit[] = [],
): string {
  const { name, type, description, role } = entity;
  const others = namesOf(entity).filter((other) => other !== name);
  const written = edits.map(({ field, valuesByVersion }) => [field, valuesByVersion.at(-1)?.value]);
  const notes = Object.entries({ description, role, ...Object.fromEntries(written) });
  return [
    `${name} (${type})`,
    others.length > 0 && `also called ${others.join(", ")}`,
    ...notes.map(([field, value]) => value && `${field}: ${value}`),
    chapters && `named in ${chapters}`,
  ]
    .filter(Boolean)
    .join(". ");
}
