import { readableId } from "../../store/readableId";
import type { LocatedName } from "../names/locateNames";

/**
 * A person, place or thing of a book's story. It outlives the runs of the analysis, since what the
 * author notes about it hangs on its id.
 */
export interface StoryEntity {
  id: string;
  type: string;
  name: string;
  /** The ways in which the text calls it. */
  forms: string[];
  /** Those of the entities that the author joined to it. */
  joinedForms?: string[];
  /** What begins like one of them and means something else: "Will you". */
  otherPhrases?: string[];
  mentionCount: number;
  speechCount: number;
  /** The pages that name it, from 0 and in their order. */
  pages: number[];
  description?: string;
  role?: string;
  /** It stays whether the text names it or not. */
  isAuthors?: true;
  /** The author doesn't want to see it again. */
  isRemoved?: true;
}

const NO_MENTIONS = { mentionCount: 0, speechCount: 0, pages: [], otherPhrases: [] };

/** Brings what a run has found together with what is known, and keeps what the author decided. */
export function recognizeEntities(
  known: readonly StoryEntity[],
  found: readonly LocatedName[],
): StoryEntity[] {
  const entities = new Map<string, StoryEntity>();
  for (const entity of known) entities.set(entity.id, { ...entity, ...NO_MENTIONS });
  const seen = new Set<string>();
  for (const name of found) {
    const [form = ""] = name.forms;
    const joined = known.find(({ joinedForms }) => joinedForms?.some(isSame(form)));
    const earlier = joined ?? known.find((entity) => !seen.has(entity.id) && isNamed(entity, name));
    const entity = earlier && entities.get(earlier.id);
    if (!entity) {
      const id = readableId(form, "entity");
      entities.set(id, { id, name: form, ...name });
      continue;
    }
    // A name joined to it leaves it to be found by its own name, too.
    if (!joined) seen.add(entity.id);
    entities.set(entity.id, {
      ...entity,
      ...(!joined && { forms: name.forms }),
      ...together(entity, name),
    });
  }
  return [...entities.values()];
}

/** The entities that the author sees, the most frequent first. */
export const shownEntities = (entities: readonly StoryEntity[]): StoryEntity[] =>
  entities
    .filter(
      ({ isRemoved, isAuthors, mentionCount }) => !isRemoved && (isAuthors || mentionCount > 0),
    )
    .toSorted((a, b) => b.mentionCount - a.mentionCount);

type NewEntity = Pick<StoryEntity, "name" | "type" | "description" | "role">;

/** Adding an entity that is already there only completes it: the page may ask twice. */
export function addEntity(entities: readonly StoryEntity[], added: NewEntity): StoryEntity[] {
  const there = entities.find(({ name }) => isSame(added.name)(name));
  if (!there) {
    const id = readableId(added.name, "entity");
    const entity: StoryEntity = {
      ...NO_MENTIONS,
      id,
      forms: [added.name],
      ...added,
      isAuthors: true,
    };
    return [...entities, entity];
  }
  const { isRemoved: _, ...kept } = there;
  const completed: StoryEntity = { ...kept, ...added, isAuthors: true };
  return entities.map((entity) => (entity === there ? completed : entity));
}

export const removeEntity = (entities: readonly StoryEntity[], id: string): StoryEntity[] =>
  entities.map((entity) => (entity.id === id ? { ...entity, isRemoved: true } : entity));

/** The source becomes part of the target, now and in later runs. */
export function joinEntities(
  entities: readonly StoryEntity[],
  { sourceId, targetId }: { sourceId: string; targetId: string },
): readonly StoryEntity[] {
  const source = entities.find(({ id }) => id === sourceId);
  const target = entities.find(({ id }) => id === targetId);
  if (!source || !target || source === target) return entities;
  const description = [target.description, source.description].filter(Boolean).join("\n\n");
  const joined: StoryEntity = {
    ...source,
    ...target,
    ...(description && { description }),
    joinedForms: [
      ...(target.joinedForms ?? []),
      ...new Set([source.name, ...source.forms, ...(source.joinedForms ?? [])]),
    ],
    ...together(target, source),
    ...((target.isAuthors || source.isAuthors) && { isAuthors: true }),
  };
  return entities.flatMap((entity) => {
    if (entity === source) return [];
    return entity === target ? joined : entity;
  });
}

const isSame = (name: string) => (other: string) => other.toLowerCase() === name.toLowerCase();

/** By its most frequent form, which the other side may know as a rarer one. */
const isNamed = ({ name, forms }: StoryEntity, found: LocatedName): boolean =>
  found.forms.some(isSame(name)) || forms.some(isSame(found.forms[0] ?? ""));

type Mentions = Pick<StoryEntity, "mentionCount" | "speechCount" | "pages" | "otherPhrases">;

const together = (a: Mentions, b: Mentions): Mentions => ({
  mentionCount: a.mentionCount + b.mentionCount,
  speechCount: a.speechCount + b.speechCount,
  otherPhrases: [...(a.otherPhrases ?? []), ...(b.otherPhrases ?? [])],
  pages: [...new Set([...a.pages, ...b.pages])].sort((one, other) => one - other),
});
