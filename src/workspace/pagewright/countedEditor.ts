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

/** Null until all pages are there: before that, it may hold no more than the beginning of the book. */
export const getEditingView = (editor: CountedEditor | null) =>
  countEditorPages(editor) === null ? null : (editor?.getEditorRef()?.getView() ?? null);

/** Null before there is a text on the pages. */
export const countEditorPages = (editor: CountedEditor | null): number | null =>
  editor?.getEditorRef()?.getLayout()?.pages.length || null;
