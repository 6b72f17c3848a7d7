import { forgetBook, patchCachedBook } from "../cache/cachedBooks";
import type { BookRecord } from "../records/bookRecord";
import type { UserEmail } from "../records/userProfile";
import { apiRequest } from "../request/apiRequest";
import { withRetries } from "../request/withRetries";
import type { NewWorldMapEntity } from "../serviceRequests";
import type { WorldMapCameraUpdate, WorldMapData } from "../worldMapData";

const ask = withRetries(3, 1000);

/** Answers the changed fields of the book. */
export async function addWorldMapEntity(
  bookId: string,
  entity: NewWorldMapEntity,
  token: string,
  userEmail?: UserEmail,
): Promise<Partial<BookRecord>> {
  const options = { method: "POST", params: { bookId }, body: entity } as const;
  const changed = await ask("/api/books/:bookId/world-map/entity", options, token, userEmail);
  await forgetBook(bookId, userEmail);
  return changed;
}

/** Keeps where the author left the notes and the camera. */
export async function updateWorldMapCamera(
  bookId: string,
  update: WorldMapCameraUpdate,
  token: string,
  userEmail?: UserEmail,
): Promise<{ worldMap?: WorldMapData }> {
  const options = { method: "PATCH", params: { bookId }, body: update } as const;
  const answer = await ask("/api/books/:bookId/world-map", options, token, userEmail);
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
  token: string,
  userEmail?: UserEmail,
) {
  const path = "/api/books/:bookId/world-map/entity/:entityId";
  const options = { method: "DELETE", params: { bookId, entityId } } as const;
  const answer = await apiRequest(path, options, token, 1, 500, userEmail);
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
  const path = "/api/books/:bookId/world-map/entity/merge";
  const body = { sourceEntityId, targetEntityId };
  const options = { method: "POST", params: { bookId }, body } as const;
  const answer = await apiRequest(path, options, token, 1, 500, userEmail);
  await forgetBook(bookId, userEmail);
  return answer;
}
