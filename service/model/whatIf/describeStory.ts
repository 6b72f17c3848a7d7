/*
 * Turns a manuscript and its entities into the notes that a model gets, one line for each entity
 * and a last one for the chapter titles. The chapters are worked out once for the whole book, then
 * each entity's line joins its names, the author's notes and its chapters. Order matters, because
 * lines are taken only while there is room.
 */
import { pauseIfDue } from "../../../src/model/pauseIfDue";
import type { CodexFieldEdit, CodexState } from "../../../src/services/records/codex";
import type { StoryEntity } from "../../analysis/entities/StoryEntity";
import { readManuscript } from "../../analysis/text/readManuscript";
import { chaptersOfEntities, namesOf } from "./chaptersOfEntities";

interface Interest {
  question: string;
  /** The entry that the author has open. */
  subjectId: unknown;
  /**
   * Keyed by the id of the entity.
   */
  notes: CodexState["fieldEdits"];
}

/** What a small model can take in besides the talk. */
const MOST_CHARS = 12_000;

/** The people, places and things of a book, with the author's notes and the chapters that name them. */
export async function describeStory(
  docx: Uint8Array<ArrayBuffer>,
  entities: readonly StoryEntity[],
  { question, subjectId, notes }: Interest,
): Promise<string> {
  const { paragraphs } = await readManuscript(docx, pauseIfDue);
  const chapters = chaptersOfEntities(paragraphs, entities);
  const describe = (entity: StoryEntity) =>
    describeEntity(entity, chapters.listOf(entity), notes[entity.id]);
  const isAskedFor = (entity: StoryEntity) =>
    entity.id === subjectId || namesOf(entity).some((name) => question.includes(name));
  // What the question is about comes first, so that it is the last to fall victim to the limit.
  const lines = [
    ...entities.filter(isAskedFor).map(describe),
    ...entities.filter((entity) => !isAskedFor(entity)).map(describe),
    ...(chapters.titles.length > 0 ? [`The chapters: ${chapters.titles.join("; ")}`] : []),
  ];
  let story = "";
  for (const line of lines) {
    // A line that doesn't fit is skipped, and a shorter one after it may still go in. At 11,000
    // characters a line of 999 is taken, one of 1,000 is not.
    if (story.length + line.length < MOST_CHARS) story += `${line}\n`;
  }
  return story;
}

function describeEntity(
  entity: StoryEntity,
  chapters: string,
  edits: readonly CodexFieldEdit[] = [],
): string {
  const { name, type, description, role } = entity;
  const others = namesOf(entity).filter((other) => other !== name);
  const written = edits.map(({ field, valuesByVersion }) => [field, valuesByVersion.at(-1)?.value]);
  // The author's edits are spread last and so replace the description or role found by the
  // analysis. An empty value drops out below.
  const notes = Object.entries({ description, role, ...Object.fromEntries(written) });
  return [
    `${name} (${type})`,
    others.length > 0 && `also called ${others.join(", ")}`,
    ...notes.map(([field, value]) => value && `${field}: ${value}`),
    chapters && `named in chapters ${chapters}`,
  ]
    .filter(Boolean)
    .join("; ");
}
