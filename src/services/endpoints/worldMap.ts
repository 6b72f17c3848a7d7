/*
 * Changes a book's world map on the service and keeps the cached book in step. Adding, deleting
 * and merging entities go through `thenForget`, which drops the cached book after the answer.
 * Moving notes or the camera instead patches the cached book in place, so that it need not be
 * fetched again.
 */
import { forgetBook, patchCachedBook } from "../cache/cachedBooks";
import type { Credentials } from "../records/userProfile";
import { withRetries } from "../request/withRetries";
import type { WorldMapCameraUpdate } from "../worldMapData";

const ask = withRetries(3, 1000);
const askTwice = withRetries(1, 500);

/** The request, after which the book is fetched anew. */
const thenForget =
  <Given, Answer>(
    request: (bookId: string, given: Given, ...author: Credentials) => Promise<Answer>,
  ) =>
  async (bookId: string, given: Given, ...[token, userEmail]: Credentials) => {
    // The order matters: a failed request throws here and leaves the cached book as it is, and a
    // successful one is answered only after the book is forgotten.
    const answer = await request(bookId, given, token, userEmail);
    await forgetBook(bookId, userEmail);
    return answer;
  };

/** Answers the changed fields of the book. */
export const addWorldMapEntity = thenForget(ask("POST /api/books/:bookId/world-map/entity"));

export const deleteWorldMapEntity = thenForget(
  askTwice("DELETE /api/books/:bookId/world-map/entity/:entityId"),
);

/** The source becomes part of the target. */
export const mergeWorldMapEntities = (
  bookId: string,
  sourceEntityId: string,
  targetEntityId: string,
  ...author: Credentials
) => {
  const request = thenForget(askTwice("POST /api/books/:bookId/world-map/entity/merge"));
  return request(bookId, { sourceEntityId, targetEntityId }, ...author);
};

/** Keeps where the author left the notes and the camera. */
export async function updateWorldMapCamera(
  bookId: string,
  update: WorldMapCameraUpdate,
  ...[token, userEmail]: Credentials
) {
  const request = ask("PATCH /api/books/:bookId/world-map");
  const answer = await request(bookId, update, token, userEmail);
  const { worldMap } = answer;
  // Without a map in the answer the cached book stays untouched.
  if (worldMap) {
    const { nodePositions, viewTransform } = worldMap;
    // Takes the values from the answer, but only for the parts that were sent. An update with just
    // `viewTransform` leaves the cached `nodePositions` alone.
    const stored = {
      ...(update.nodePositions && { nodePositions }),
      ...(update.viewTransform && { viewTransform }),
    };
    // Each level is spread before it is changed, so the other analyses and the rest of the map
    // survive.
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
