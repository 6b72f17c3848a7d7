import { forgetBook, patchCachedBook } from "../cache/cachedBooks";
import type { UserEmail } from "../records/userProfile";
import { withRetries } from "../request/withRetries";
import type { NewWorldMapEntity } from "../serviceRequests";
import type { WorldMapCameraUpdate } from "../worldMapData";

const ask = withRetries(3, 1000);
const askTwice = withRetries(1, 500);

/** Answers the changed fields of the book. */
export async function addWorldMapEntity(
  bookId: string,
  body: NewWorldMapEntity,
  token: string,
  userEmail?: UserEmail,
) {
  const name = "POST /api/books/:bookId/world-map/entity";
  const changed = await ask(name, { bookId, body }, token, userEmail);
  await forgetBook(bookId, userEmail);
  return changed;
}

/** Keeps where the author left the notes and the camera. */
export async function updateWorldMapCamera(
  bookId: string,
  body: WorldMapCameraUpdate,
  token: string,
  userEmail?: UserEmail,
) {
  const name = "PATCH /api/books/:bookId/world-map";
  const answer = await ask(name, { bookId, body }, token, userEmail);
  const { worldMap } = answer;
  if (worldMap) {
    const { nodePositions, viewTransform } = worldMap;
    const stored = {
      ...(body.nodePositions && { nodePositions }),
      ...(body.viewTransform && { viewTransform }),
    };
    await patchCachedBook(bookId, userEmail, (book) => ({
      ...book,
      manuscriptAnalysis: {
        ...book.manuscriptAnalysis,
        worldMap: { ...book.manuscriptAnalysis?.worldMap, ...stored },
      },
    }));
  }
  return answer;
}

export async function deleteWorldMapEntity(
  bookId: string,
  entityId: string,
  token: string,
  userEmail?: UserEmail,
) {
  const name = "DELETE /api/books/:bookId/world-map/entity/:entityId";
  const answer = await askTwice(name, { bookId, entityId }, token, userEmail);
  await forgetBook(bookId, userEmail);
  return answer;
}

/** The source becomes part of the target. */
export async function mergeWorldMapEntities(
  bookId: string,
  sourceEntityId: string,
  targetEntityId: string,
  token: string,
  userEmail?: UserEmail,
) {
  const name = "POST /api/books/:bookId/world-map/entity/merge";
  const body = { sourceEntityId, targetEntityId };
  const answer = await askTwice(name, { bookId, body }, token, userEmail);
  await forgetBook(bookId, userEmail);
  return answer;
}
