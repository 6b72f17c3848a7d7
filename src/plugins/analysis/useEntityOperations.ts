/*
 * Deletes and merges entities in two places: the open book is changed first, and the service is
 * told afterwards. Both operations hand changeBook a local update and a request, and changeBook
 * remembers the book before and after so that a refused request can be taken back. The book, the
 * token and the entity index are read from a ref at the time of the call, which lets the returned
 * functions stay the same across renders.
 */
import { useEffect, useMemo, useRef } from "react";
import { deleteWorldMapEntity, mergeWorldMapEntities } from "../../services/endpoints/worldMap";
import { logger } from "../../services/logger";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserEmail } from "../../services/records/userProfile";
import { ServiceError } from "../../services/request/ServiceError";
import type { AnalysisEntityIndex } from "./AnalysisEntity";
import { applyDeleteEntity, applyMergeEntities } from "./changeEntities";
import { withReadableAnalysis } from "./readAnalysis";
import { type BookChange, takeBackChange } from "./takeBackChange";

type UpdateBook = (update: (book: BookRecord) => BookRecord) => void;

export interface AnalysedBook {
  book: BookRecord;
  onUpdateBook?: UpdateBook;
  token: string | null;
  userEmail?: UserEmail;
}

export interface EntityOperations {
  deleteEntity: (entityId: string) => Promise<void>;
  mergeEntities: (sourceId: string, targetId: string) => Promise<void>;
}

/** Changes the open book at once, then the one on the service. Always the same functions. */
export function useEntityOperations(
  openBook: AnalysedBook,
  entities: AnalysisEntityIndex,
): EntityOperations {
  const newest = useRef({ openBook, entities });
  // Has no dependency list, so it runs after each render and a later call finds the latest book
  // and index.
  useEffect(() => {
    newest.current = { openBook, entities };
  });
  return useMemo(
    () => ({
      async deleteEntity(entityId) {
        const { openBook } = newest.current;
        await changeBook(
          openBook,
          (book) => applyDeleteEntity(book, entityId),
          (bookId, token) => deleteWorldMapEntity(bookId, entityId, token, openBook.userEmail),
        );
      },
      async mergeEntities(sourceId, targetId) {
        const { openBook, entities } = newest.current;
        const source = entities.entityById.get(sourceId);
        const target = entities.entityById.get(targetId);
        // An unknown id, or an entity merged into itself, ends here before the book or the service
        // is touched.
        if (!source || !target || source === target) return;
        await changeBook(
          openBook,
          (book) => applyMergeEntities(book, source, target),
          (bookId, token) =>
            mergeWorldMapEntities(bookId, sourceId, targetId, token, openBook.userEmail),
        );
      },
    }),
    [],
  );
}

async function changeBook(
  { book, onUpdateBook, token }: AnalysedBook,
  update: (book: BookRecord) => BookRecord,
  tellService: (bookId: string, token: string) => Promise<unknown>,
): Promise<void> {
  let change: BookChange | undefined;
  // The change is recorded from the book that the updater receives, which can be newer than the
  // one captured at the call.
  onUpdateBook?.((now) => {
    const before = withReadableAnalysis(now);
    change = { before, after: update(before) };
    return change.after;
  });
  // Without an id or a token no request is made, and the change stays in the open book alone.
  if (!book.id || !token) return;
  try {
    await tellService(book.id, token);
  } catch (error) {
    // The service does not know what only this page has read out of the analysis.
    if (error instanceof ServiceError && error.status === 404) return;
    logger.warn("[analysis] The service refused to change an entity", {
      bookId: book.id,
      error: String(error),
    });
    // Starts from the book as it is by now, not from the remembered one, since other edits may
    // have come in during the request. If the first updater has not run, there is no change to
    // take back and the book is returned as it is.
    onUpdateBook?.((now) => (change ? takeBackChange(withReadableAnalysis(now), change) : now));
  }
}
