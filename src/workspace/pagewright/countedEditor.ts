import type { PagedEditorHandle } from "../../editor/paged/pipeline/PagedEditorHandle";

/** What the figures of a manuscript are taken from: the handle of the editor widget. */
export interface CountedEditor {
  getEditorRef():
    | (Pick<PagedEditorHandle, "getView"> & {
        /** Null until all pages are there. */
        getLayout(): { pages: readonly unknown[] } | null;
      })
    | null;
}

export const getEditingView = (editor: CountedEditor | null) =>
  editor?.getEditorRef()?.getView() ?? null;

/** Null before there is a text on the pages. */
export const countEditorPages = (editor: CountedEditor | null): number | null =>
  editor?.getEditorRef()?.getLayout()?.pages.length || null;
