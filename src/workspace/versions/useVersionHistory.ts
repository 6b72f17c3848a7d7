import { startTransition, useCallback, useEffect, useState } from "react";
import { numberNotes } from "../../docx/save/numberNotes";
import { failureText } from "../../screens/failureText";
import { makeDocxFile } from "../../services/docxFile";
import {
  downloadBookVersion,
  listBookVersions,
  promoteBookVersion,
  publishBookVersion,
  restoreBookVersion,
} from "../../services/endpoints/versions";
import { logger } from "../../services/logger";
import type { BookVersionEntry } from "../../services/records/bookVersionEntry";
import type { Account } from "../../services/records/userProfile";
import { saveBlobDownload } from "../../services/saveBlobDownload";
import { namePublished } from "./describeVersion";

export interface VersionHistoryOptions extends Account {
  bookId: string;
  onRestored: () => void;
  /**
   * Brings the text on the screen to the service, and may answer what to call when it is published. Where it
   * fails, nothing is published.
   */
  onBeforeSave?: () => Promise<(() => void) | undefined>;
  /** Calls `restore` once the screen is prepared for another text, and fails as that does. */
  onRestore: (versionId: string, restore: () => Promise<unknown>) => Promise<unknown>;
}

/** What the author says of a version. */
export interface VersionNotes {
  label: string;
  notes: string;
}

/**
 * What the service keeps of a book, and what can be done with it. What is done with one version stays the same
 * function: there may be thousands, and their rows are to stand still.
 */
export function useVersionHistory(options: VersionHistoryOptions) {
  const { bookId, token, userEmail, onBeforeSave, onRestore, onRestored } = options;
  const [versions, setVersions] = useState<readonly BookVersionEntry[] | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [busyId, setBusyId] = useState<string | null>(null);
  const [isSaving, setIsSaving] = useState(false);
  const [isRestored, setIsRestored] = useState(false);
  /** Of the version whose form is open. */
  const [publishingId, setPublishingId] = useState<string | null>(null);
  const [promotedMsg, setPromotedMsg] = useState<string | null>(null);

  const load = useCallback(
    async (isWanted: () => boolean = () => true) => {
      try {
        const answer = await listBookVersions(bookId, token, userEmail);
        if (!isWanted()) return;
        // Drawn in between: the author already types a name.
        startTransition(() => setVersions(answer.versions));
        setError(null);
      } catch (failure) {
        if (isWanted()) setError(failureText(failure, "Failed to load history"));
      }
    },
    [bookId, token, userEmail],
  );
  useEffect(() => {
    let isOver = false;
    load(() => !isOver);
    return () => {
      isOver = true;
    };
  }, [load]);

  /** For what is done with one row. */
  const run = useCallback(async (id: string, fallback: string, operation: () => Promise<void>) => {
    setBusyId(id);
    setError(null);
    try {
      await operation();
    } catch (failure) {
      setError(failureText(failure, fallback));
    }
    setBusyId(null);
  }, []);

  /** Answers whether it was saved. */
  const saveVersion = async (label: string): Promise<boolean> => {
    setIsSaving(true);
    setError(null);
    try {
      const noteSaved = await onBeforeSave?.();
      const name = label.trim();
      const { book } = await publishBookVersion(
        bookId,
        name ? { label: name } : {},
        token,
        userEmail,
      );
      noteSaved?.();
      const saved = namePublished(book);
      setIsRestored(false);
      setPromotedMsg(
        `Saved as “${saved.name}” — it's now ${saved.number} of this book on the bookshelf.`,
      );
      await load();
      return true;
    } catch (failure) {
      setError(failureText(failure, "Save failed"));
      return false;
    } finally {
      setIsSaving(false);
    }
  };

  const restore = useCallback(
    ({ id }: BookVersionEntry) =>
      run(id, "Restore failed", async () => {
        await onRestore(id, () => restoreBookVersion(bookId, id, token, userEmail));
        setIsRestored(true);
        onRestored();
      }),
    [run, onRestore, onRestored, bookId, token, userEmail],
  );

  const publish = (version: BookVersionEntry, form: VersionNotes) =>
    run(version.id, "Promote failed", async () => {
      const notes = form.notes.trim();
      const body = { label: form.label.trim() || version.label, ...(notes && { notes }) };
      const { book } = await promoteBookVersion(bookId, version.id, body, token, userEmail);
      const published = namePublished(book);
      setPublishingId(null);
      setIsRestored(false);
      setPromotedMsg(
        `Published as “${published.name}” — it now appears as ${published.number} of this book on the bookshelf.`,
      );
    });

  const download = useCallback(
    ({ id }: BookVersionEntry) =>
      run(id, "Download failed", async () => {
        try {
          const file = await downloadBookVersion(bookId, id, token, userEmail);
          const docx = await numberNotes(file);
          const shell = window.DesktopBridge;
          if (shell?.saveFile) await shell.saveFile(await docx.arrayBuffer(), file.name);
          else saveBlobDownload(makeDocxFile(docx, file.name), file.name);
        } catch (failure) {
          logger.error("[VersionHistory] Download failed:", { reason: failureText(failure, "") });
          throw failure;
        }
      }),
    [run, bookId, token, userEmail],
  );

  const togglePublishing = useCallback(({ id }: BookVersionEntry) => {
    setPublishingId((openId) => (openId === id ? null : id));
    setPromotedMsg(null);
  }, []);

  return {
    versions,
    error,
    busyId,
    isSaving,
    isRestored,
    publishingId,
    promotedMsg,
    saveVersion,
    restore,
    publish,
    download,
    togglePublishing,
  };
}
