import { useCallback, useState } from "react";
import { DOCX_MIME } from "../../../services/docxFile";
import type { BookRecord } from "../../../services/records/bookRecord";
import { saveBlobDownload } from "../../../services/saveBlobDownload";
import { flushDraftSync } from "../../draftSync/draftSync";
import type { OpenBook } from "../OpenBook";

const DEFAULT_NAME = "manuscript.docx";

/** Writes the book to a file on the author's machine. */
export function useLocalSave(openBook: OpenBook) {
  const [savesUnderWay, setSavesUnderWay] = useState(0);

  const save = useCallback(
    async (asksForPath = false) => {
      if (!openBook.docxEditorRef.current) return;
      setSavesUnderWay((count) => count + 1);
      openBook.tell({ error: "" });
      const isNewest = openBook.rememberText();
      try {
        const docx = await openBook.writeDocx();
        if (!docx) return;
        if (await writeFile(docx, openBook.getSnapshot().book, asksForPath)) {
          openBook.noteStored(docx, isNewest());
          if (openBook.isShown) flushDraftSync();
        } else {
          openBook.tell({ error: "Not saved" });
        }
      } catch (error) {
        console.error("[ManuscriptViewerLite] Save failed:", error);
        openBook.tell({ error: "Save failed" });
      } finally {
        setSavesUnderWay((count) => count - 1);
      }
    },
    [openBook],
  );
  return { isSaving: savesUnderWay > 0, save };
}

/** Answers whether the file was written. The shell writes to the file of the last time, if it may. */
async function writeFile(
  docx: ArrayBuffer,
  { id, fileName }: BookRecord,
  asksForPath: boolean,
): Promise<boolean> {
  const name = fileName || DEFAULT_NAME;
  const shell = window.DesktopBridge;
  if (shell?.saveFileToPath) {
    return (await shell.saveFileToPath(docx, id, name, asksForPath))?.saved === true;
  }
  if (shell?.saveFile) return shell.saveFile(docx, name);
  saveBlobDownload(new Blob([docx], { type: DOCX_MIME }), name);
  return true;
}
