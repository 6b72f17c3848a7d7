/*
 * Lays out figures that it is handed in one line and computes almost nothing itself. The counts
 * come from the stats, the position from the cursor info, and the writing pace is the one part
 * that reads a store of its own. Parts that have nothing to tell leave out their separator too, so
 * no two separators meet. A press of the mouse on the bar goes to keepFocus.
 */
import "./StatsBarPanel.css";
import type { ReactNode } from "react";
import type { EditorCursorInfo } from "../../../editor/widget/DocxEditorHandle";
import { useWritingIntelligenceState } from "../../../plugins/writing/session/writingSession";
import type { WritingMood } from "../../../services/records/writingSession";
import { cn } from "../../../ui/cn";
import { keepFocus } from "../../../ui/keepFocus";
import { ScrollingBar } from "../../../ui/ScrollingBar";
import type { ManuscriptStats } from "../../statistics/manuscriptStats";
import { fmtFileSize, fmtNum } from "./formatFigure";

/**
 * Being a Record over WritingMood, it makes the type checker ask for a colour as soon as a mood is
 * added.
 */
const MOOD_COLORS: Record<WritingMood, string> = {
  flowing: "#10b981",
  analytical: "#0ea5e9",
  creative: "#8b5cf6",
  struggling: "#f59e0b",
  frustrated: "#ef4444",
  tired: "#94a3b8",
};

interface StatsBarPanelProps {
  stats: ManuscriptStats;
  /** The figures are those of the last time. */
  loading?: boolean;
  /**
   * Null takes the whole caret group away.
   */
  cursorInfo: EditorCursorInfo | null;
  /** The page count of the page engine, when both came to the same. */
  pagewrightVerifiedPages?: number | null;
  spellCheckPaused?: boolean;
}

/** The last line of the window: how long the book is, and where the caret stands. */
export function StatsBarPanel(props: StatsBarPanelProps) {
  const { stats, loading = false, cursorInfo, spellCheckPaused = false } = props;
  // The type check comes first because both counts could be null, and null equal to null would
  // otherwise pass as verified. With 312 and 312 the sign is shown; with 311 and 312, or with no
  // native count, it is not.
  const isVerified =
    typeof props.pagewrightVerifiedPages === "number" &&
    props.pagewrightVerifiedPages === stats.pageCount;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the text keeps the keyboard.
    <footer className={cn("stats-bar", loading && "stats-bar--loading")} onMouseDown={keepFocus}>
      <ScrollingBar>
        <Figure label="Words">{fmtNum(stats.wordCount)}</Figure>
        <Separator />
        <Figure label="Pages">{fmtNum(stats.pageCount)}</Figure>
        {isVerified && (
          <Sign color="#10b981" title="Page count verified by the Pagewright native addon.">
            Native
          </Sign>
        )}
        <Separator />
        <Figure label="Chapters">{fmtNum(stats.chapterCount)}</Figure>
        <Separator />
        <Figure label="File size">{fmtFileSize(stats.fileSize)}</Figure>
        <Separator />
        <Figure label="Avg words/page">{fmtNum(stats.avgWordsPerPage)}</Figure>
        <WritingPace />
        {spellCheckPaused && (
          <>
            <Separator />
            <Sign
              color="var(--doc-amber)"
              className="stats-bar__warning"
              title="Spell check overlay is paused. Use the toolbar button to resume."
            >
              Spell <b>Paused</b>
            </Sign>
          </>
        )}
        {cursorInfo && (
          <span className="stats-bar__caret">
            <Figure label="X:">{cursorInfo.xInches.toFixed(2)}"</Figure>
            <Separator />
            <Figure label="Y:">{cursorInfo.yInches.toFixed(2)}"</Figure>
            <Separator />
            <Figure label="Page">{cursorInfo.pageNumber}</Figure>
          </span>
        )}
      </ScrollingBar>
    </footer>
  );
}

/** Only while a writing session runs. */
function WritingPace() {
  // Subscribing here rather than in the panel lets a new pace redraw these figures alone.
  const { isActive, currentWpm, currentMood } = useWritingIntelligenceState();
  if (!isActive) return null;
  return (
    <>
      <Separator />
      <Figure label="WPM">{currentWpm}</Figure>
      {currentMood && (
        <>
          <Separator />
          <Sign color={MOOD_COLORS[currentMood]}>
            Style <b>{currentMood.charAt(0).toUpperCase() + currentMood.slice(1)}</b>
          </Sign>
        </>
      )}
    </>
  );
}

/**
 * A null or undefined child would leave the label standing alone, so callers format missing values
 * first.
 */
const Figure = ({ label, children }: { label: string; children: ReactNode }) => (
  <span>
    {label} <b>{children}</b>
  </span>
);

interface SignProps {
  color: string;
  title?: string;
  className?: string;
  children: ReactNode;
}

/**
 * The colour goes to the empty mark before the text, not to the text itself; that takes its looks
 * from the class.
 */
const Sign = ({ color, title, className, children }: SignProps) => (
  <span className={cn("stats-bar__sign", className)} title={title}>
    <i style={{ background: color }} /> {children}
  </span>
);

/**
 * Hidden from screen readers, which would otherwise read out the line character between figures.
 */
export const Separator = () => (
  <span className="stats-bar__separator" aria-hidden="true">
    │
  </span>
);
