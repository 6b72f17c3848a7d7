import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import { logger } from "../../services/logger";

interface SafetyCopySchema extends DBSchema {
  /** By book id. */
  copies: { key: string; value: ArrayBuffer };
}

/** By book id, those that the disk has not taken yet. They last as long as the page. */
const unkept = new Map<string, ArrayBuffer>();

let opening: Promise<IDBPDatabase<SafetyCopySchema>> | undefined;

/**
 * The text of a book that never reached the service, as DOCX, or null. To be asked after the service's
 * own text has come: that waits for an upload under way, which may make the copy needless.
 */
export async function findSafetyCopy(bookId: string): Promise<ArrayBuffer | null> {
  const copy = unkept.get(bookId);
  if (copy) return copy;
  try {
    return (await (await openCopies()).get("copies", bookId)) ?? null;
  } catch (error) {
    warn("No safety copy could be read", bookId, error);
    return null;
  }
}

/** Replaces the copy of the book, and answers whether that is on the disk now. */
export async function keepSafetyCopy(bookId: string, docx: ArrayBuffer): Promise<boolean> {
  unkept.set(bookId, docx);
  try {
    const database = await openCopies();
    // Strict: not merely handed to the system, which a power cut would stop as well.
    const { store, done } = database.transaction("copies", "readwrite", { durability: "strict" });
    await Promise.all([store.put(docx, bookId), done]);
    // By now there may be a newer one.
    if (unkept.get(bookId) === docx) unkept.delete(bookId);
    return true;
  } catch (error) {
    warn("No safety copy could be written", bookId, error);
    return false;
  }
}

/** Tries again what the disk did not take, and answers whether it has all copies now. */
export async function keepAgain(): Promise<boolean> {
  const copies = [...unkept].map(([bookId, docx]) => keepSafetyCopy(bookId, docx));
  return (await Promise.all(copies)).every(Boolean);
}

export const areCopiesKept = () => unkept.size === 0;

export async function forgetSafetyCopy(bookId: string): Promise<void> {
  unkept.delete(bookId);
  try {
    await (await openCopies()).delete("copies", bookId);
  } catch (error) {
    warn("A safety copy could not be removed", bookId, error);
  }
}

function openCopies() {
  opening ??= openDB<SafetyCopySchema>("QuilletSafetyCopies", 1, {
    upgrade: (created) => void created.createObjectStore("copies"),
    terminated: forgetDatabase,
  });
  // The next call tries again.
  opening.catch(forgetDatabase);
  return opening;
}

function forgetDatabase() {
  opening = undefined;
}

const warn = (what: string, bookId: string, error: unknown) =>
  logger.warn(`[draftSync] ${what}`, { bookId, reason: String(error) });
