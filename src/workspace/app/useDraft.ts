/*
 * Ties the open editor to the draft sync: the effect starts it, and ends it through the returned
 * function when the book or the session changes. The callbacks and the sync share `reported`, the
 * document last heard of, which is compared with the editor's present one.
 */
import { type RefObject, useEffect, useRef, useSyncExternalStore } from "react";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import {
  getDraftSyncState,
  initDraftSync,
  notifyEdited,
  subscribeDraftSync,
} from "../draftSync/draftSync";

interface DraftOptions {
  editor: RefObject<DocxEditorHandle | null>;
  bookId: string;
  token: string;
  userEmail: string;
  isRecovered: boolean;
}

/** Brings what is written in the open book to the service. */
export function useDraft({ editor, bookId, token, userEmail, isRecovered }: DraftOptions) {
  /** The text as it was last reported. */
  const reported = useRef<unknown>(undefined);
  const readText = () => editor.current?.getEditorRef()?.getState()?.doc;

  useEffect(() => {
    // Left in place, the former book's text would pass for an unreported edit in the new one.
    reported.current = undefined;
    return initDraftSync({
      bookId,
      token,
      userEmail,
      isRecovered,
      hasUnreportedEdits: () => {
        const text = editor.current?.getEditorRef()?.getState()?.doc;
        return text !== undefined && reported.current !== undefined && text !== reported.current;
      },
      serialize: async () => {
        const hasDocument = editor.current?.getAgent() != null;
        const docx = (await editor.current?.save()) ?? null;
        // Null is kept for an editor without a document; here it would hide that the text was not
        // written.
        if (!docx && hasDocument) throw new Error("The text could not be written as DOCX.");
        return docx;
      },
    });
  }, [editor, bookId, token, userEmail, isRecovered]);

  return {
    sync: useSyncExternalStore(subscribeDraftSync, getDraftSyncState),
    noteChange: () => {
      // Comes before the notice: a copy made at once asks `hasUnreportedEdits`, and would count
      // this edit twice.
      reported.current = readText();
      notifyEdited();
    },
    /** What the book opens with is no edit. */
    noteLayout: () => {
      // Only the first layout sets the starting point, so a later one can't hide an unreported
      // edit.
      reported.current ??= readText();
    },
  };
}
