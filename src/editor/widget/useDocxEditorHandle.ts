/*
 * Fills the caller's ref with commands that look up the open document at the moment they are
 * called; without one, queries about it answer with null, 1 or the US Letter size. Saving first
 * passes through a waiting list kept in refs: while a next document is being read the save is
 * parked there, and an effect lets it go once loading leaves "reading" or the component unmounts.
 */
import { type Ref, type RefObject, useEffect, useImperativeHandle, useRef } from "react";
import type { DocxEditorHandle } from "./DocxEditorHandle";
import type { Loading } from "./loading/useLoading";
import type { OpenDocument } from "./OpenDocument";
import { getCursorInfo } from "./page/getCursorInfo";
import { goToPage } from "./page/goToPage";
import { changePages, readPageSize, US_LETTER } from "./page/pageSize";
import { printPages } from "./page/printPages";
import { saveDocument } from "./saveDocument";

interface WidgetState {
  loading: Loading;
  /** Null while no document is open. */
  openDocument: RefObject<OpenDocument | null>;
  zoom: number;
  setZoom: (factor: number) => void;
}

export function useDocxEditorHandle(
  ref: Ref<DocxEditorHandle> | undefined,
  { loading, openDocument, zoom, setZoom }: WidgetState,
): void {
  const waitForDocument = useWaitForDocument(loading);
  // Without a dependency list the handle is rebuilt after each render, so `getZoom` and
  // `saveAsBlob` see the newest zoom and loading state. A handle copied out of the ref keeps those
  // of its own render.
  useImperativeHandle(ref, () => {
    const print = () => openDocument.current && printPages(openDocument.current);
    const saveAsBlob = async () => {
      const document = waitForDocument();
      // Without a need there is no wait: after it, an editor that is being left would be gone.
      if (document) await document;
      // Read only after the wait, so the document saved is the one open by then, or null if there
      // is none.
      return openDocument.current && saveDocument(openDocument.current);
    };
    return {
      getAgent: () => openDocument.current?.getAgent() ?? null,
      getDocument: () => openDocument.current?.getDocument() ?? null,
      getEditorRef: () => openDocument.current?.pagedEditor ?? null,
      save: async () => (await saveAsBlob())?.arrayBuffer() ?? null,
      saveAsBlob,
      setZoom,
      getZoom: () => zoom,
      focus: () => openDocument.current?.pagedEditor?.focus(),
      getCurrentPage: () => openDocument.current?.selection.getSnapshot().currentPage ?? 1,
      getTotalPages: () => openDocument.current?.pagedEditor?.getLayout()?.pages.length ?? 1,
      scrollToPage: (pageNumber) => {
        const view = openDocument.current?.getBodyView();
        const pages = openDocument.current?.painting.getSnapshot()?.pagesContainer;
        if (view && pages) goToPage(view, pages, pageNumber);
      },
      openPrintPreview: print,
      print,
      getPageSize: () => (openDocument.current ? readPageSize(openDocument.current) : US_LETTER),
      setPageSize: (pageWidth, pageHeight) =>
        openDocument.current && changePages(openDocument.current, { pageWidth, pageHeight }),
      changePages: (changes) =>
        openDocument.current !== null && changePages(openDocument.current, changes),
      getCursorInfo: () => openDocument.current && getCursorInfo(openDocument.current),
    };
  });
}

/**
 * Who saves while the next document is being read means that one. Before the first there is nothing to
 * wait for.
 */
function useWaitForDocument({ type, id }: Loading): () => Promise<void> | null {
  const hasBeenOpen = useRef(false);
  const waiting = useRef<(() => void)[]>([]);
  const release = useRef(() => {
    // `splice(0)` empties the list before the first promise resolves, so no save is released
    // twice.
    for (const resolve of waiting.current.splice(0)) resolve();
  }).current;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another load may end like the one before.
  useEffect(() => {
    if (type === "open") hasBeenOpen.current = true;
    // Any end of reading releases the saves, not only "open"; otherwise they would stay pending.
    if (type !== "reading") release();
  }, [type, id, release]);
  // The cleanup runs on unmount, when no later change of `type` could settle the saves still
  // waiting.
  useEffect(() => release, [release]);
  return () => {
    if (type !== "reading" || !hasBeenOpen.current) return null;
    return new Promise<void>((resolve) => waiting.current.push(resolve));
  };
}
