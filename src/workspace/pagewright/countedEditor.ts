import type { PagedEditorHandle } from "../../editor/paged/pipeline/PagedEditorHandle";

/** What the figures of a manuscript are taken from: the handle of the editor widget. */
export interface CountedEditor {
  /** 1 before there are any. */
  getTotalPages(): number;
  getEditorRef(): Pick<PagedEditorHandle, "getView"> | null;
}

export const getEditingView = (editor: CountedEditor | null) =>
  editor?.getEditorRef()?.getView() ?? null;

/** Null before there is a text on the pages. */
export const countEditorPages = (editor: CountedEditor | null): number | null =>
  (getEditingView(editor) && editor?.getTotalPages()) || null;
