/*
 * Lets an author add, remove and join the entities of a book's story and arrange its world map.
 * Changes to entities go through changeEntities, which stores the new list and then passes it to
 * showEntities to bring the analysis up to date. The PATCH route updates the analysis alone, so
 * moving things on the map leaves the stored entities as they are. A missing name or an unreadable
 * position is refused with a 400 before the store is asked for anything.
 */
import { isRecord } from "../../src/model/isRecord";
import type { BookRecord } from "../../src/services/records/bookRecord";
import type { WorldMapCamera, WorldMapPosition } from "../../src/services/worldMapData";
import type { AuthorRoutes } from "../answerRequests";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import type { Bookshelf } from "../store/Bookshelf";
import { addEntity, joinEntities, removeEntity, type StoryEntity } from "./entities/StoryEntity";
import { showEntities } from "./entities/showEntities";

/** What the author does with the entities of the story, and where the map has them. */
export const worldMapRoutes = {
  "POST /api/books/:bookId/world-map/entity": async ({ author, bookId, context }) => {
    const body = await jsonBody(context);
    const name = textOf(body.name);
    if (!name) throw new Refusal(400, "The object has no name.");
    const description = textOf(body.description);
    const role = textOf(body.role);
    // An empty description or role is left out altogether, so the entity has no such key. An empty
    // type becomes "Character".
    const added = {
      name,
      type: textOf(body.type) || "Character",
      ...(description && { description }),
      ...(role && { role }),
    };
    return changeEntities(author.books, bookId, (entities) => addEntity(entities, added));
  },
  "DELETE /api/books/:bookId/world-map/entity/:entityId": async ({ author, bookId, entityId }) => {
    await changeEntities(author.books, bookId, (entities) => removeEntity(entities, entityId));
    return { deleted: true };
  },
  "POST /api/books/:bookId/world-map/entity/merge": async ({ author, bookId, context }) => {
    const body = await jsonBody(context);
    const sourceId = textOf(body.sourceEntityId);
    const targetId = textOf(body.targetEntityId);
    await changeEntities(author.books, bookId, (entities) =>
      joinEntities(entities, { sourceId, targetId }),
    );
    return { merged: true };
  },
  "PATCH /api/books/:bookId/world-map": async ({ author, bookId, context }) => {
    const { nodePositions, viewTransform } = await jsonBody(context);
    // A field left out of the request adds no key here, so the spread below keeps what is stored.
    // One that is sent replaces the stored value whole: positions for two ids leave just those
    // two, not a merge with the older ones.
    const arrangement = {
      ...(nodePositions !== undefined && { nodePositions: positionsIn(nodePositions) }),
      ...(viewTransform !== undefined && { viewTransform: cameraIn(viewTransform) }),
    };
    const { manuscriptAnalysis } = await author.books.updateSupplement<Partial<BookRecord>>(
      bookId,
      "analysis",
      (old = {}) => {
        const worldMap = old.manuscriptAnalysis?.worldMap;
        // Without a map there is nothing to arrange.
        if (!worldMap) return old;
        const analysis = { ...old.manuscriptAnalysis, worldMap: { ...worldMap, ...arrangement } };
        return { ...old, manuscriptAnalysis: analysis };
      },
    );
    // For a book without a map the answer is an empty one, and none has been created.
    return { worldMap: manuscriptAnalysis?.worldMap ?? {} };
  },
} satisfies Partial<AuthorRoutes>;

/** Answers the fields of the book that have changed with them. */
async function changeEntities(
  books: Bookshelf,
  bookId: string,
  change: (entities: readonly StoryEntity[]) => readonly StoryEntity[],
): Promise<Partial<BookRecord>> {
  // Stored first, because showEntities needs the list that this update returns, with the change
  // already in it.
  const entities = await books.updateSupplement<readonly StoryEntity[]>(
    bookId,
    "entities",
    (old = []) => change(old),
  );
  const { manuscriptAnalysis, pageEntityMentions } = await books.updateSupplement<
    Partial<BookRecord>
  >(bookId, "analysis", (old = {}) => {
    // The first object that an author adds begins the map.
    const analysis = {
      ...old.manuscriptAnalysis,
      worldMap: old.manuscriptAnalysis?.worldMap ?? {},
    };
    return showEntities({ ...old, manuscriptAnalysis: analysis }, entities);
  });
  return { manuscriptAnalysis, pageEntityMentions };
}

function positionsIn(value: unknown): Record<string, WorldMapPosition> {
  if (!isRecord(value)) throw new Refusal(400, "The places on the map can't be read.");
  return Object.fromEntries(
    Object.entries(value).map(([id, place]) => [
      id,
      { x: numberIn(place, "x"), y: numberIn(place, "y") },
    ]),
  );
}

const cameraIn = (value: unknown): WorldMapCamera => ({
  k: numberIn(value, "k"),
  x: numberIn(value, "x"),
  y: numberIn(value, "y"),
});

function numberIn(value: unknown, field: string): number {
  const number = isRecord(value) ? value[field] : undefined;
  // A value that is no record, a missing field and a number sent as a string such as "3" all end
  // here; 0 and negative numbers pass.
  if (typeof number !== "number") throw new Refusal(400, "The places on the map can't be read.");
  return number;
}
