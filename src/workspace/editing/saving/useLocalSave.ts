import { useCallback, useState } from "react";
import { numberNotes } from "../../../docx/save/numberNotes";
import { makeDocxFile } from "../../../services/docxFile";
import { updateBook } from "../../../services/endpoints/books";
import type { BookRecord } from "../../../services/records/bookRecord";
import { saveBlobDownload } from "../../../services/saveBlobDownload";
import { flushDraftSync } from "../../draftSync/draftSync";
import { describeFile, withSavedFile } from "../../knownFiles";
import type { ScreenPartProps } from "../screenParts";

const DEFAULT_NAME = "manuscript.docx";

/** Writes the book to a file on the author's machine. */
export function useLocalSave({ openBook, session }: ScreenPartProps) {
  const [savesUnderWay, setSavesUnderWay] = useState(0);

  const save = useCallback(
    async (asksForPath = false) => {
      if (!openBook.docxEditorRef.current) return;
      setSavesUnderWay((count) => count + 1);
      openBook.tell({ status: "", error: "" });
      const isNewest = openBook.rememberText();
      try {
        // While the editor still reads the book, it is what was read.
        const docx = (await openBook.writeDocx()) ?? openBook.getSnapshot().latestDocx;
        const file = await numberNotes(new Blob([docx]));
        const path = await writeFile(file, openBook.getSnapshot().book, asksForPath);
        // Where it was not written, the author has changed his mind, or the shell has said why.
        if (path !== null) {
          rememberFile({ openBook, session }, path, file).catch((error) =>
            console.warn("[ManuscriptViewerLite] The file is not remembered:", error),
          );
          openBook.noteStored(docx, isNewest());
          openBook.tell({ status: describeSaved(path) });
          if (openBook.isShown) flushDraftSync();
        }
      } catch (error) {
        console.error("[ManuscriptViewerLite] Save failed:", error);
        openBook.tell({ error: "Save failed" });
      } finally {
        setSavesUnderWay((count) => count - 1);
      }
    },
    [openBook, session],
  );
  return { isSaving: savesUnderWay > 0, save };
}

/** The next save replaces this file. Its name comes first: a narrow window cuts the folder off. */
function describeSaved(path: string): string {
  const [, folder, name] = /^(.*[/\\])(.+)$/.exec(path) ?? [];
  return folder ? `“${name}” saved in ${folder}` : `“${path}” saved`;
}

/** Opened from there again, it is the same book. */
async function rememberFile({ openBook, session }: ScreenPartProps, path: string, docx: Blob) {
  const file = await describeFile(path, docx);
  const { book } = openBook.getSnapshot();
  const knownFiles = withSavedFile(book, file);
  openBook.updateBook((latest) => ({ ...latest, knownFiles }));
  await updateBook(book.id, { knownFiles }, session.token, session.userEmail);
}

/**
 * Answers the path or the name of the file, or null when it was not written. The shell writes to the file
 * of the last time, if it may.
 */
async function writeFile(
  docx: Blob,
  { id, fileName }: BookRecord,
  asksForPath: boolean,
): Promise<string | null> {
  const name = fileName || DEFAULT_NAME;
  const shell = window.DesktopBridge;
  if (shell?.saveFileToPath) {
    const bytes = await docx.arrayBuffer();
    return (await shell.saveFileToPath(bytes, id, name, asksForPath))?.path ?? null;
  }
  if (shell?.saveFile) return (await shell.saveFile(await docx.arrayBuffer(), name)) ? name : null;
  saveBlobDownload(makeDocxFile(docx, name), name);
  return name;
}
