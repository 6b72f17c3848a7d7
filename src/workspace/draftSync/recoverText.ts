import { knownText, windowName } from "../../services/endpoints/knownTexts";
import { createBookSnapshot } from "../../services/endpoints/versions";
import { logger } from "../../services/logger";
import type { DraftSyncContext } from "./BookDraft";
import { restoreText } from "./restoreText";
import {
  findSafetyCopies,
  forgetSafetyCopy,
  type KeptCopy,
  keepSafetyCopy,
  putAsideSafetyCopy,
  type SafetyCopy,
} from "./safetyCopies";

interface Recovery {
  /** The edits that the service never got, on top of the text that it has. */
  docx?: ArrayBuffer;
  /** What the author has to know of the others. */
  message?: string;
}

/**
 * Looks for texts that a crash has left on this machine. The newest one that comes after the service's text
 * goes on as the book's; all others become versions. To be asked after the service's own text has come.
 */
export async function recoverText(
  session: Pick<DraftSyncContext, "bookId" | "token" | "userEmail">,
): Promise<Recovery> {
  const { bookId, token, userEmail } = session;
  const recovery: Recovery = {};
  const restore = (copy: SafetyCopy) =>
    restoreText(copy).catch((error) => warn("is damaged", bookId, error));
  for (const copy of await findSafetyCopies(bookId)) {
    let docx = await restore(copy);
    if (!docx) {
      await putAsideSafetyCopy(bookId, copy);
      recovery.message = "Your last edits could not be read: this is the text before them.";
      // What the changes were made to may be newer than the service's text.
      docx = await restore({ docx: copy.docx });
      if (!docx) continue;
    }
    if (!recovery.docx && comesNext(bookId, copy)) {
      recovery.docx = docx;
      const isKept = await keepSafetyCopy(bookId, { docx });
      if (isKept && copy.window !== windowName) await forgetSafetyCopy(bookId, copy.window);
    } else {
      const label = `Edits of ${new Date(copy.keptAt).toLocaleString()}`;
      try {
        await createBookSnapshot(bookId, label, token, userEmail, docx);
        await forgetSafetyCopy(bookId, copy.window);
        recovery.message = `Edits from another window are kept as the version “${label}”.`;
      } catch (error) {
        warn("could not be made a version", bookId, error); // the next opening tries again
      }
    }
  }
  return recovery;
}

/** The service has the text that the copy follows, or one that the same window has sent since. */
function comesNext(bookId: string, { follows, window }: KeptCopy): boolean {
  const known = knownText(bookId);
  return !follows || !known || follows === known || known.includes(window);
}

const warn = (what: string, bookId: string, error: unknown) =>
  logger.warn(`[draftSync] A safety copy ${what}`, { bookId, reason: String(error) });
