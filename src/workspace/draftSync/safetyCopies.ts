import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import { knownText, windowName } from "../../services/endpoints/knownTexts";
import { logger } from "../../services/logger";

export interface SafetyCopy {
  /** The whole text as DOCX. */
  docx: ArrayBuffer;
  /** What was made of it since, as `describeChanges` tells it. */
  changes?: string | undefined;
}

export interface KeptCopy extends SafetyCopy {
  /** The name of the window in which it was written. */
  window: string;
  /** What the service called the text that this one comes after, as far as the window knew. */
  follows?: string | undefined;
  /** In milliseconds since 1970. */
  keptAt: number;
}

type CopyKey = [bookId: string, window: string];

interface SafetyCopySchema extends DBSchema {
  /** The DOCX, and beside it all the rest, which is short and changes often. */
  copies: {
    key: CopyKey | [...CopyKey, "rest"] | string;
    value: ArrayBuffer | Omit<KeptCopy, "docx">;
  };
}

/** Earlier versions of the program kept one copy for each book, in a window without a name. */
const keyOf = (bookId: string, window: string) => (window ? ([bookId, window] as CopyKey) : bookId);

/** By book id, those that the disk has not taken yet. They last as long as the page. */
const unkept = new Map<string, KeptCopy>();
/** By book id, the DOCX that the disk has or is about to take. */
const written = new Map<string, ArrayBuffer>();

const LOCK = "Quillet window ";
/** Held for as long as this page lives: nobody else touches its copies until then. */
globalThis.navigator?.locks?.request(LOCK + windowName, () => new Promise(() => {}));

let opening: Promise<IDBPDatabase<SafetyCopySchema>> | undefined;

/**
 * The texts of a book that never reached the service and that no other open window still has, newest first.
 * To be asked after the service's own text has come: that waits for an upload under way, which may make a
 * copy needless.
 */
export async function findSafetyCopies(bookId: string): Promise<KeptCopy[]> {
  const own = unkept.get(bookId);
  const found = own ? [own] : [];
  try {
    const others = await findOtherWindows();
    const { store } = (await openCopies()).transaction("copies");
    const keys = await store.getAllKeys(IDBKeyRange.bound([bookId], [bookId, []]));
    const windows = new Set(["", ...keys.map(([, window = ""]) => window)]);
    for (const window of windows) {
      if (others.has(window) || own?.window === window) continue;
      const docx = await store.get(keyOf(bookId, window));
      const rest = await store.get([bookId, window, "rest"]);
      if (docx instanceof ArrayBuffer) found.push({ window, keptAt: 0, ...rest, docx });
    }
  } catch (error) {
    warn("No safety copy could be read", bookId, error);
  }
  return found.sort((a, b) => b.keptAt - a.keptAt);
}

/** Replaces this window's copy of the book, and answers whether that is on the disk now. */
export const keepSafetyCopy = (bookId: string, copy: SafetyCopy): Promise<boolean> =>
  write(bookId, {
    ...copy,
    window: windowName,
    follows: knownText(bookId),
    keptAt: Date.now(),
  });

async function write(bookId: string, copy: KeptCopy): Promise<boolean> {
  const { docx, ...rest } = copy;
  unkept.set(bookId, copy);
  try {
    const database = await openCopies();
    // Strict: not merely handed to the system, which a power cut would stop as well.
    const { store, done } = database.transaction("copies", "readwrite", { durability: "strict" });
    const isWritten = written.get(bookId) === docx;
    written.set(bookId, docx);
    await Promise.all([
      isWritten || store.put(docx, [bookId, windowName]),
      store.put(rest, [bookId, windowName, "rest"]),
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
  const copies = [...unkept].map(([bookId, copy]) => write(bookId, copy));
  return (await Promise.all(copies)).every(Boolean);
}

export const areCopiesKept = () => unkept.size === 0;

/** This window's copy, if not another one's. */
export async function forgetSafetyCopy(bookId: string, window = windowName): Promise<void> {
  if (window === windowName) unkept.delete(bookId);
  try {
    const database = await openCopies();
    if (window === windowName) written.delete(bookId);
    const { store, done } = database.transaction("copies", "readwrite");
    await Promise.all([
      store.delete(keyOf(bookId, window)),
      store.delete([bookId, window, "rest"]),
      done,
    ]);
  } catch (error) {
    warn("A safety copy could not be removed", bookId, error);
  }
}

/** Nobody finds it there who doesn't look for it by hand. */
export async function putAsideSafetyCopy(bookId: string, { docx, ...rest }: KeptCopy) {
  try {
    const { store, done } = (await openCopies()).transaction("copies", "readwrite");
    const key: CopyKey = [`damaged ${bookId}`, rest.window];
    await Promise.all([store.put(docx, key), store.put(rest, [...key, "rest"]), done]);
  } catch (error) {
    warn("A damaged safety copy could not be put aside", bookId, error);
    return;
  }
  await forgetSafetyCopy(bookId, rest.window);
}

async function findOtherWindows(): Promise<Set<string>> {
  const { held = [] } = (await globalThis.navigator?.locks?.query()) ?? {};
  const names = held.map(({ name = "" }) => name).filter((name) => name.startsWith(LOCK));
  return new Set(
    names.map((name) => name.slice(LOCK.length)).filter((name) => name !== windowName),
  );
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
