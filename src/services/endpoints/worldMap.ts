import { forgetBook, patchCachedBook } from "../cache/cachedBooks";
import type { BookRecord } from "../records/bookRecord";
import { apiRequest } from "../request/apiRequest";
import { pathSegment } from "../request/pathSegment";
import type { WorldMapCameraUpdate, WorldMapData } from "../worldMapData";
import { bookPath } from "./books";

interface NewWorldMapEntity {
  name: string;
  type: string;
  description?: string;
  role?: string;
}

/** Answers the changed fields of the book. */
export async function addWorldMapEntity(
  bookId: string,
  entity: NewWorldMapEntity,
  token: string,
  userEmail?: string,
): Promise<Partial<BookRecord>> {
  const path = bookPath(bookId, "/world-map/entity");
  const options = { method: "POST", body: entity };
  const changed = await apiRequest<Partial<BookRecord>>(path, options, token, 3, 1000, userEmail);
  await forgetBook(bookId, userEmail);
  return changed;
}

/** Keeps where the author left the notes and the camera. */
export async function updateWorldMapCamera(
  bookId: string,
  update: WorldMapCameraUpdate,
  token: string,
  userEmail?: string,
): Promise<{ worldMap?: WorldMapData }> {
  const path = bookPath(bookId, "/world-map");
  const options = { method: "PATCH", body: update };
  const answer = await apiRequest<{ worldMap?: WorldMapData }>(
    path,
    options,
    token,
    3,
    1000,
    userEmail,
  );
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
  userEmail?: string,
) {
  const path = bookPath(bookId, `/world-map/entity/${pathSegment(entityId)}`);
  const answer = await apiRequest(path, { method: "DELETE" }, token, 1, 500, userEmail);
  await forgetBook(bookId, userEmail);
  return answer;
}

/** The source becomes part of the target. */
export async function mergeWorldMapEntities(
  bookId: string,
  sourceEntityId: string,
  targetEntityId: string,
  token: string,
  userEmail?: string,
) {
  const path = bookPath(bookId, "/world-map/entity/merge");
  const options = { method: "POST", body: { sourceEntityId, targetEntityId } };
  const answer = await apiRequest(path, options, token, 1, 500, userEmail);
  await forgetBook(bookId, userEmail);
  return answer;
}
