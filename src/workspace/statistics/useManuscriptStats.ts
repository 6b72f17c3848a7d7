import { type RefObject, useCallback, useEffect, useRef, useState } from "react";
import { countBytes, type DocxBytes } from "../../services/docxFile";
import type { BookRecord } from "../../services/records/bookRecord";
import { type CountedEditor, countEditorPages, getEditingView } from "../pagewright/countedEditor";
import { usePagewrightShadow } from "../pagewright/usePagewrightShadow";
import { initialStatsFromBook, recountStats, withPageCount } from "./manuscriptStats";

// Twice: the pages may still be on their way when the words are there.
const AFTER_LOADING_MS = [1000, 3000];
const AFTER_EDIT_MS = [600, 1800];
/** Between two looks for a text that is not there yet. */
const LOADING_MS = 3000;

interface OpenManuscript {
  book: BookRecord;
  /** The bytes that the editor has loaded or saved last. */
  buffer: DocxBytes;
  editor: RefObject<CountedEditor | null>;
}

/** The figures of the open book, which follow the author at every pause. */
export function useManuscriptStats({ book, buffer, editor }: OpenManuscript) {
  const begin = () => ({
    bookId: book.id,
    isLoading: true,
    stats: initialStatsFromBook(book, buffer),
  });
  const [counted, setCounted] = useState(begin);
  if (counted.bookId !== book.id) setCounted(begin);

  const refreshStats = useCallback(() => {
    if (!editor.current) return;
    const doc = getEditingView(editor.current)?.state.doc ?? null;
    const pageCount = countEditorPages(editor.current);
    setCounted(({ bookId, stats }) => ({
      bookId,
      isLoading: pageCount === null,
      stats: recountStats(stats, doc, pageCount),
    }));
  }, [editor]);

  const notePageCount = useCallback((pageCount: number) => {
    setCounted((before) => ({ ...before, stats: withPageCount(before.stats, pageCount) }));
  }, []);
  const { verifiedNativePageCount, noteEdit: noteEditForShadow } = usePagewrightShadow({
    bookId: book.id,
    editor,
    onPageCount: notePageCount,
  });

  const { pageCount } = counted.stats;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them begins the wait anew.
  useEffect(() => {
    if (verifiedNativePageCount !== null) refreshStats();
    return runAfter(AFTER_LOADING_MS, refreshStats);
  }, [refreshStats, book.id, buffer, pageCount, verifiedNativePageCount]);

  const { isLoading } = counted;
  useEffect(() => {
    if (!isLoading) return;
    const timer = setInterval(refreshStats, LOADING_MS);
    return () => clearInterval(timer);
  }, [isLoading, refreshStats]);

  const cancelRefresh = useRef(() => {});
  // biome-ignore lint/correctness/useExhaustiveDependencies: another book is another text.
  useEffect(() => () => cancelRefresh.current(), [book.id]);
  /** Called on every key press. */
  const noteEdit = useCallback(() => {
    noteEditForShadow();
    cancelRefresh.current();
    cancelRefresh.current = runAfter(AFTER_EDIT_MS, refreshStats);
  }, [noteEditForShadow, refreshStats]);

  return {
    stats: { ...counted.stats, fileSize: countBytes(buffer) },
    isLoading,
    verifiedNativePageCount,
    noteEdit,
  };
}

/** Gives back the function that calls it off. */
function runAfter(delaysMs: readonly number[], run: () => void): () => void {
  const timers = delaysMs.map((delay) => setTimeout(run, delay));
  return () => timers.forEach(clearTimeout);
}
