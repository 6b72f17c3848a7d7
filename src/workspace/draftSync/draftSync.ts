import { Listeners } from "../../model/Listeners";
import type { DocxBytes } from "../../services/docxFile";
import { BookDraft, type DraftSyncContext, type DraftSyncState, IDLE } from "./BookDraft";
import { areCopiesKept } from "./safetyCopies";

/** The draft of the open book. Those before it may still be uploading, each for itself. */
let draft: BookDraft | undefined;
let previous: BookDraft | undefined;
const leaving = new Map<Promise<void>, BookDraft>();
const listeners = new Listeners();

/** Binds the open book. Answers `destroyDraftSync`. */
export function initDraftSync(context: DraftSyncContext): () => void {
  destroyDraftSync();
  const bound = new BookDraft(context, () => {
    if (draft === bound) listeners.tell();
  });
  draft = bound;
  window.addEventListener("online", flushDraftSync);
  // A book that is only bound anew, with another token say, still has its edits.
  const hasOldEdits = previous?.bookId === context.bookId && !previous.isComplete;
  if (context.isRecovered || hasOldEdits) notifyEdited();
  return destroyDraftSync;
}

/** The author has changed the text. */
export const notifyEdited = () => draft?.noteEdit();

/** Uploads at once what waits for a pause or for another attempt. */
export const flushDraftSync = () => draft?.flush();

/** Unbinds the book and uploads nothing: that is for `leaveDraftSync`, while the editor is still there. */
export function destroyDraftSync() {
  if (!draft) return;
  window.removeEventListener("online", flushDraftSync);
  draft.end();
  previous = draft;
  forgetPrevious();
  draft = undefined;
  listeners.tell();
}

/** It holds the text of a whole book, and is only needed for what the service lacks. */
function forgetPrevious() {
  if (previous?.isComplete) previous = undefined;
}

export const subscribeDraftSync = listeners.add;

/** The same record until something changes. */
export const getDraftSyncState = (): DraftSyncState => draft?.state ?? IDLE;

/**
 * To be called right before the editor goes, whatever the reason. Reads the document at once and uploads
 * all that the service lacks; the book may be unbound meanwhile. Never fails: what can't be uploaded is in
 * the safety copy when this ends.
 */
export function leaveDraftSync(): Promise<void> {
  if (!draft) return Promise.resolve();
  const left = draft.leave();
  leaving.set(left, draft);
  return left.finally(() => {
    leaving.delete(left);
    forgetPrevious();
  });
}

/**
 * Uploads the text on the screen, also when nothing has changed, and answers its bytes. Fails as the upload
 * does; while no book is bound, there is nothing to do.
 */
export const uploadDraftNow = async (): Promise<DocxBytes | null> =>
  (await draft?.uploadNow()) ?? null;

/**
 * For a text that is uploaded by other means: to be called right before the editor is asked for it. What it
 * answers is to be called when the service has the text.
 */
export const trackUpload = (): (() => void) => draft?.trackUpload() ?? (() => {});

/** Whether the service has all that was written. */
export const isTextStored = () => leaving.size === 0 && !draft?.hasUnsentText && areCopiesKept();

/** Whether all that it lacks could be had again from the safety copies. */
export const isTextSafe = () =>
  [...leaving.values(), draft].every((one) => one?.isCopied !== false) && areCopiesKept();
