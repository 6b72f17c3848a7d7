import { useCallback, useEffect, useState } from "react";
import { numberNotes } from "../../docx/save/numberNotes";
import { failureText } from "../../screens/failureText";
import {
  downloadBookVersion,
  listBookVersions,
  promoteBookVersion,
  publishBookVersion,
  restoreBookVersion,
} from "../../services/endpoints/versions";
import { logger } from "../../services/logger";
import type { BookVersionEntry } from "../../services/records/bookVersionEntry";
import { saveBlobDownload } from "../../services/saveBlobDownload";
import { namePublished } from "./describeVersion";

export interface VersionHistoryOptions {
  bookId: string;
  token: string;
  userEmail: string;
  onRestored: () => void;
  /**
   * Brings the text on the screen to the service, and may answer what to call when it is published. Where it
   * fails, nothing is published.
   */
  onBeforeSave?: () => Promise<(() => void) | undefined>;
  /** Calls `restore` once the screen is prepared for another text, and fails as that does. */
  onRestore: (versionId: string, restore: () => Promise<unknown>) => Promise<unknown>;
}

interface Publishing {
  id: string;
  label: string;
  notes: string;
}

/** What the service keeps of a book, and what can be done with it. */
export function useVersionHistory(options: VersionHistoryOptions) {
  const { bookId, token, userEmail } = options;
  const [versions, setVersions] = useState<readonly BookVersionEntry[] | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [busyId, setBusyId] = useState<string | null>(null);
  const [label, setLabel] = useState("");
  const [isSaving, setIsSaving] = useState(false);
  const [isRestored, setIsRestored] = useState(false);
  const [publishing, setPublishing] = useState<Publishing | null>(null);
  const [promotedMsg, setPromotedMsg] = useState<string | null>(null);

  const load = useCallback(
    async (isWanted: () => boolean = () => true) => {
      try {
        const answer = await listBookVersions(bookId, token, userEmail);
        if (!isWanted()) return;
        setVersions(answer.versions);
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
  const run = async (id: string, fallback: string, operation: () => Promise<void>) => {
    setBusyId(id);
    setError(null);
    try {
      await operation();
    } catch (failure) {
      setError(failureText(failure, fallback));
    }
    setBusyId(null);
  };

  const saveVersion = async () => {
    setIsSaving(true);
    setError(null);
    try {
      const noteSaved = await options.onBeforeSave?.();
      const name = label.trim();
      const { book } = await publishBookVersion(
        bookId,
        name ? { label: name } : {},
        token,
        userEmail,
      );
      noteSaved?.();
      const saved = namePublished(book);
      setLabel("");
      setIsRestored(false);
      setPromotedMsg(
        `Saved as “${saved.name}” — it's now ${saved.number} of this book on the bookshelf.`,
      );
      await load();
    } catch (failure) {
      setError(failureText(failure, "Save failed"));
    }
    setIsSaving(false);
  };

  const restore = ({ id }: BookVersionEntry) =>
    run(id, "Restore failed", async () => {
      await options.onRestore(id, () => restoreBookVersion(bookId, id, token, userEmail));
      setIsRestored(true);
      options.onRestored();
    });

  const publish = (version: BookVersionEntry, form: Publishing) =>
    run(version.id, "Promote failed", async () => {
      const notes = form.notes.trim();
      const body = { label: form.label.trim() || version.label, ...(notes && { notes }) };
      const { book } = await promoteBookVersion(bookId, version.id, body, token, userEmail);
      const published = namePublished(book);
      setPublishing(null);
      setIsRestored(false);
      setPromotedMsg(
        `Published as “${published.name}” — it now appears as ${published.number} of this book on the bookshelf.`,
      );
    });

  const download = ({ id }: BookVersionEntry) =>
    run(id, "Download failed", async () => {
      try {
        const file = await downloadBookVersion(bookId, id, token, userEmail);
        const docx = await numberNotes(await file.arrayBuffer());
        const shell = window.DesktopBridge;
        if (shell?.saveFile) await shell.saveFile(docx, file.name);
        else saveBlobDownload(new Blob([docx], { type: file.type }), file.name);
      } catch (failure) {
        logger.error("[VersionHistory] Download failed:", { reason: failureText(failure, "") });
        throw failure;
      }
    });

  const togglePublishing = ({ id, label: name = "" }: BookVersionEntry) => {
    setPublishing(publishing?.id === id ? null : { id, label: name, notes: "" });
    setPromotedMsg(null);
  };

  return {
    versions,
    error,
    busyId,
    label,
    setLabel,
    isSaving,
    isRestored,
    publishing,
    changePublishing: setPublishing,
    promotedMsg,
    saveVersion,
    restore,
    publish,
    download,
    togglePublishing,
  };
}
