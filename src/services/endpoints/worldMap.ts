import { forgetBook, patchCachedBook } from "../cache/cachedBooks";
import type { Credentials } from "../records/userProfile";
import { withRetries } from "../request/withRetries";
import type { NewWorldMapEntity } from "../serviceRequests";
import type { WorldMapCameraUpdate } from "../worldMapData";

const ask = withRetries(3, 1000);
const askTwice = withRetries(1, 500);

/** Answers the changed fields of the book. */
export async function addWorldMapEntity(
  bookId: string,
  entity: NewWorldMapEntity,
  ...[token, userEmail]: Credentials
) {
  const request = ask("POST /api/books/:bookId/world-map/entity");
  const changed = await request(bookId, entity, token, userEmail);
  await forgetBook(bookId, userEmail);
  return changed;
}

/** Keeps where the author left the notes and the camera. */
export async function updateWorldMapCamera(
  bookId: string,
  update: WorldMapCameraUpdate,
  ...[token, userEmail]: Credentials
) {
  const request = ask("PATCH /api/books/:bookId/world-map");
  const answer = await request(bookId, update, token, userEmail);
  const { worldMap } = answer;
  if (worldMap) {
    const { nodePositions, viewTransform } = worldMap;
    const stored = {
      ...(update.nodePositions && { nodePositions }),
      ...(update.viewTransform && { viewTransform }),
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
  ...[token, userEmail]: Credentials
) {
  const request = askTwice("DELETE /api/books/:bookId/world-map/entity/:entityId");
  const answer = await request(bookId, entityId, token, userEmail);
  await forgetBook(bookId, userEmail);
  return answer;
}

/** The source becomes part of the target. */
export async function mergeWorldMapEntities(
  bookId: string,
  sourceEntityId: string,
  targetEntityId: string,
  ...[token, userEmail]: Credentials
) {
  const request = askTwice("POST /api/books/:bookId/world-map/entity/merge");
  const answer = await request(bookId, { sourceEntityId, targetEntityId }, token, userEmail);
  await forgetBook(bookId, userEmail);
  return answer;
}
