import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import { logger } from "../../services/logger";

export interface SafetyCopy {
  /** The whole text as DOCX. */
  docx: ArrayBuffer;
  /** What was made of it since, as `describeChanges` tells it. */
  changes?: string | undefined;
}

interface SafetyCopySchema extends DBSchema {
  /** The DOCX by book id, its changes beside it. */
  copies: { key: string | [bookId: string, part: "changes"]; value: ArrayBuffer | string };
}

/** By book id, those that the disk has not taken yet. They last as long as the page. */
const unkept = new Map<string, SafetyCopy>();
/** By book id, the DOCX that the disk has or is about to take. */
const written = new Map<string, ArrayBuffer>();

let opening: Promise<IDBPDatabase<SafetyCopySchema>> | undefined;

/**
 * The text of a book that never reached the service, or null. To be asked after the service's own text has
 * come: that waits for an upload under way, which may make the copy needless.
 */
export async function findSafetyCopy(bookId: string): Promise<SafetyCopy | null> {
  const copy = unkept.get(bookId);
  if (copy) return copy;
  try {
    const { store } = (await openCopies()).transaction("copies");
    const [docx, changes] = await Promise.all([store.get(bookId), store.get([bookId, "changes"])]);
    if (!(docx instanceof ArrayBuffer)) return null;
    return { docx, changes: typeof changes === "string" ? changes : undefined };
  } catch (error) {
    warn("No safety copy could be read", bookId, error);
    return null;
  }
}

/** Replaces the copy of the book, and answers whether that is on the disk now. */
export async function keepSafetyCopy(bookId: string, copy: SafetyCopy): Promise<boolean> {
  const { docx, changes } = copy;
  unkept.set(bookId, copy);
  try {
    const database = await openCopies();
    // Strict: not merely handed to the system, which a power cut would stop as well.
    const { store, done } = database.transaction("copies", "readwrite", { durability: "strict" });
    const isWritten = written.get(bookId) === docx;
    written.set(bookId, docx);
    await Promise.all([
      isWritten || store.put(docx, bookId),
      changes ? store.put(changes, [bookId, "changes"]) : store.delete([bookId, "changes"]),
      done,
    ]);
    // By now there may be a newer one.
    if (unkept.get(bookId) === copy) unkept.delete(bookId);
    return true;
  } catch (error) {
    written.delete(bookId);
    warn("No safety copy could be written", bookId, error);
    return false;
  }
}

/** Tries again what the disk did not take, and answers whether it has all copies now. */
export async function keepAgain(): Promise<boolean> {
  const copies = [...unkept].map(([bookId, copy]) => keepSafetyCopy(bookId, copy));
  return (await Promise.all(copies)).every(Boolean);
}

export const areCopiesKept = () => unkept.size === 0;

export async function forgetSafetyCopy(bookId: string): Promise<void> {
  unkept.delete(bookId);
  try {
    const database = await openCopies();
    written.delete(bookId);
    const { store, done } = database.transaction("copies", "readwrite");
    await Promise.all([store.delete(bookId), store.delete([bookId, "changes"]), done]);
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
