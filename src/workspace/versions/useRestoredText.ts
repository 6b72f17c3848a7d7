import { useRef } from "react";
import { downloadBookVersion } from "../../services/endpoints/versions";
import { destroyDraftSync, uploadDraftNow } from "../draftSync/draftSync";
import { forgetSafetyCopy } from "../draftSync/safetyCopies";
import type { ScreenDialogProps } from "../editing/screenParts";
import { bindDraftSync } from "../editing/useDraftSync";

/**
 * A restored text replaces that of the editor when the dialog closes. Until then nothing of the editor
 * may reach the service: it would undo the restoring.
 */
export function useRestoredText({ openBook, session, onClose }: ScreenDialogProps) {
  const state = useRef<{ underWay: number; isClosing?: true; docx?: ArrayBuffer }>({ underWay: 0 });
  const { token, userEmail } = session;
  const { id: bookId } = openBook.getSnapshot().book;

  const close = () => {
    const { underWay, docx } = state.current;
    // What would be written meanwhile would go with the old text.
    if (underWay > 0) state.current.isClosing = true;
    else {
      if (docx) openBook.reopen(docx);
      onClose();
    }
  };

  const restore = async (versionId: string, restoreOnService: () => Promise<unknown>) => {
    state.current.underWay += 1;
    try {
      // The service keeps it as a version.
      if (!state.current.docx) await uploadDraftNow();
      if (openBook.isShown) destroyDraftSync();
      // Fetched first, so that nothing can fail when the dialog closes.
      const file = await downloadBookVersion(bookId, versionId, token, userEmail);
      const docx = await file.arrayBuffer();
      await restoreOnService();
      state.current.docx = docx;
    } finally {
      state.current.underWay -= 1;
      const { underWay, docx, isClosing } = state.current;
      const isUnchanged = underWay === 0 && !docx;
      if (isUnchanged && openBook.isShown) bindDraftSync(openBook, { bookId, token, userEmail });
      if (isClosing) close();
    }
  };

  return {
    onClose: close,
    onRestore: restore,
    onRestored: () => void forgetSafetyCopy(bookId),
    onBeforeSave: async () => {
      if (state.current.docx) return;
      const isNewest = openBook.rememberText();
      const docx = await uploadDraftNow();
      return () => {
        if (docx) openBook.noteStored(docx, isNewest());
      };
    },
  };
}
