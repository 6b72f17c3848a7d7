import { blobOf } from "../../model/blobOf";
import { pause } from "../../model/pause";
import type { DocxBytes } from "../../services/docxFile";
import { knownText, windowName } from "../../services/endpoints/knownTexts";
import { logger } from "../../services/logger";
import { findUnsent, forgetUnsent, keepUnsent } from "../../services/unsentWork";

export interface SafetyCopy {
  /** The whole text as DOCX. */
  docx: DocxBytes;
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

/** After a full disk, a browser may answer nothing more until it is started anew. The upload waits for us. */
const PATIENCE_MS = 3000;
/** Of a slow disk. A book can hold hundreds of megabytes of photographs. */
const BYTES_PER_MS = 20_000;

/** By book id, those that the disk has not taken yet. They last as long as the page. */
const unkept = new Map<string, KeptCopy>();
/** By book id, what ends when the disk has the newest copy, or takes none. */
const writing = new Map<string, Promise<boolean>>();

/**
 * The texts of a book that never reached the service and that no other open window still has, newest first.
 * To be asked after the service's own text has come: that waits for an upload under way, which may make a
 * copy needless.
 */
export async function findSafetyCopies(bookId: string): Promise<KeptCopy[]> {
  const own = unkept.get(bookId);
  const found = own ? [own] : [];
  try {
    for (const { window, parts } of await findUnsent(bookId)) {
      if (window === own?.window) continue;
      const { docx, rest } = parts as { docx: DocxBytes | null; rest?: Partial<KeptCopy> };
      // Nothing of it is as good as damaged.
      found.push({ keptAt: 0, ...rest, window, docx: docx ?? new ArrayBuffer() });
    }
  } catch (error) {
    warn("No safety copy could be read", bookId, error);
  }
  return found.sort((a, b) => b.keptAt - a.keptAt);
}

/** Replaces this window's copy of the book, and answers whether that is on the disk now. */
export function keepSafetyCopy(bookId: string, copy: SafetyCopy): Promise<boolean> {
  const [window, follows, keptAt] = [windowName, knownText(bookId), Date.now()];
  unkept.set(bookId, { ...copy, window, follows, keptAt });
  return writeNewest(bookId);
}

/** One at a time: a large book takes longer than the next copy is away, and must not be written twice. */
function writeNewest(bookId: string): Promise<boolean> {
  const underWay = writing.get(bookId) ?? write(bookId);
  writing.set(bookId, underWay);
  return underWay;
}

async function write(bookId: string): Promise<boolean> {
  try {
    for (let copy = unkept.get(bookId); copy; copy = unkept.get(bookId)) {
      const { docx: bytes, ...rest } = copy;
      const docx = bytes instanceof Blob ? bytes : await blobOf(bytes);
      const patienceMs = PATIENCE_MS + docx.size / BYTES_PER_MS;
      await Promise.race([
        keepUnsent(bookId, { docx, rest }),
        pause(patienceMs).then(() => Promise.reject(new Error("The browser does not answer."))),
      ]);
      // By now there may be a newer one.
      if (unkept.get(bookId) === copy) unkept.delete(bookId);
    }
    return true;
  } catch (error) {
    warn("No safety copy could be written", bookId, error);
    return false;
  } finally {
    writing.delete(bookId);
  }
}

/** Tries again what the disk did not take, and answers whether it has all copies now. */
export const keepAgain = async (): Promise<boolean> =>
  (await Promise.all([...unkept.keys()].map(writeNewest))).every(Boolean);

export const areCopiesKept = () => unkept.size === 0;

/** This window's copy, if not another one's. */
export async function forgetSafetyCopy(bookId: string, window = windowName): Promise<void> {
  if (window === windowName) unkept.delete(bookId);
  await forgetUnsent(bookId, window).catch((error) =>
    warn("A safety copy could not be removed", bookId, error),
  );
}

/** Nobody finds it there who doesn't look for it by hand. */
export async function putAsideSafetyCopy(bookId: string, copy: KeptCopy): Promise<void> {
  try {
    await keepUnsent(`damaged ${bookId}`, { [copy.window]: copy });
    await forgetSafetyCopy(bookId, copy.window);
  } catch (error) {
    warn("A damaged safety copy could not be put aside", bookId, error);
  }
}

const warn = (what: string, bookId: string, error: unknown) =>
  logger.warn(`[draftSync] ${what}`, { bookId, reason: String(error) });
