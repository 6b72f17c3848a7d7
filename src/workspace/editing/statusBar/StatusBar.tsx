/*
 * Joins the open book to the panel: the book's state and its latest document go into the
 * statistics hook, edits are passed on to that hook, and the caret comes from a hook of its own.
 * The results are only handed down, so the panel needs to know nothing of the open book.
 */
import { useEffect } from "react";
import { useManuscriptStats } from "../../statistics/useManuscriptStats";
import type { OpenBook } from "../OpenBook";
import { useOpenBookState } from "../screenParts";
import { StatsBarPanel } from "./StatsBarPanel";
import { useCursorInfo } from "./useCursorInfo";

interface StatusBarProps {
  openBook: OpenBook;
  isSpellCheckPaused: boolean;
  /** Counts on all the same. */
  isHidden: boolean;
}

/** Draws its changing figures alone: nothing else on the screen follows them. */
export function StatusBar({ openBook, isSpellCheckPaused, isHidden }: StatusBarProps) {
  const { book, latestDocx } = useOpenBookState(openBook);
  const { stats, isLoading, verifiedNativePageCount, noteEdit } = useManuscriptStats({
    book,
    buffer: latestDocx,
    editor: openBook.docxEditorRef,
  });
  // What onEdit returns serves as the effect's cleanup, so a new book or a new noteEdit replaces
  // the old subscription instead of adding one.
  useEffect(() => openBook.onEdit(noteEdit), [openBook, noteEdit]);
  const cursorInfo = useCursorInfo(openBook);
  // Must stay below the hooks: React needs the same ones in every render, hidden or not.
  if (isHidden) return null;
  return (
    <StatsBarPanel
      stats={stats}
      loading={isLoading}
      cursorInfo={cursorInfo}
      pagewrightVerifiedPages={verifiedNativePageCount}
      spellCheckPaused={isSpellCheckPaused}
    />
  );
}
