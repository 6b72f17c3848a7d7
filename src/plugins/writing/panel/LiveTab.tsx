/*
 * Shows the figures of the running session and lets the author choose what is drawn over the
 * pages. Everything displayed comes from one shared state object. A click on an overlay button
 * calls `setActiveOverlay`, and which button looks pressed is read from that state, so the tab
 * keeps nothing of its own. The legend goes with the confidence overlay, and the list of
 * paragraphs appears with the first metric.
 */
import type { WritingMood } from "../../../services/records/writingSession";
import { Badge } from "../../../ui/Badge";
import { Button } from "../../../ui/Button";
import { Tooltip } from "../../../ui/Tooltip";
import type { WritingOverlay } from "../session/WritingIntelligenceState";
import { setActiveOverlay, useWritingIntelligenceState } from "../session/writingSession";
import { CONFIDENCE_LEVELS, ParagraphConfidenceRow } from "./ParagraphConfidenceRow";
import { StatCard, StatCards } from "./StatCard";

/**
 * Typed as a record over all moods, so a mood added to the type fails to compile until it has a
 * label and a colour here.
 */
const MOOD_STYLES: Readonly<Record<WritingMood, { label: string; color: string }>> = {
  flowing: { label: "Flowing", color: "var(--doc-green)" },
  analytical: { label: "Analytical", color: "var(--doc-blue)" },
  creative: { label: "Creative", color: "var(--doc-item)" },
  struggling: { label: "Struggling", color: "var(--doc-amber)" },
  frustrated: { label: "Frustrated", color: "var(--doc-error)" },
  tired: { label: "Tired", color: "var(--doc-border-strong)" },
};

/**
 * `as const` keeps each `overlay` a literal, which the button's `WritingOverlay` prop needs.
 * "none" has no entry, since it is reached by pressing the active button again.
 */
const OVERLAYS = [
  {
    overlay: "confidence",
    label: "Confidence",
    title: "Green / amber / red paragraph fluency",
  },
  { overlay: "hesitation", label: "Hesitation", title: "Indigo tint on pause zones" },
] as const;

/** The running session. */
export function LiveTab() {
  const state = useWritingIntelligenceState();
  // `paraIndex` is the key of a row below, so no two metrics may share one.
  const { activeOverlay, paragraphMetrics } = state;
  return (
    <>
      <StatCards>
        <StatCard label="WPM" value={state.currentWpm} />
        <StatCard label="Peak WPM" value={state.peakWpm} />
        <StatCard label="Session" value={formatDuration(state.sessionDurationMs)} />
      </StatCards>
      <StatCards>
        <StatCard label="Words" value={state.totalWordsTyped} />
        <StatCard label="Backspace %" value={`${state.backspaceRate.toFixed(1)}%`} />
      </StatCards>
      <div className="writing-line">
        Writing mood
        <MoodBadge mood={state.currentMood} />
      </div>
      <div className="writing-line">
        Active overlay
        <span>
          {OVERLAYS.map(({ overlay, ...texts }) => (
            <OverlayButton
              key={overlay}
              isActive={overlay === activeOverlay}
              overlay={overlay}
              {...texts}
            />
          ))}
        </span>
      </div>
      {activeOverlay === "confidence" && <ConfidenceLegend />}
      {paragraphMetrics.length > 0 && (
        <section>
          <h3>Paragraphs this session</h3>
          <ul className="writing-list" style={{ maxHeight: 160 }}>
            {paragraphMetrics.map((metric) => (
              <ParagraphConfidenceRow key={metric.paraIndex} metric={metric} />
            ))}
          </ul>
        </section>
      )}
    </>
  );
}

/** As in "3m 07s". */
function formatDuration(milliseconds: number): string {
  // Cut down rather than rounded, and minutes never turn into hours: 187,900 ms gives 187 s and
  // "3m 07s", while 3,725,000 ms gives "62m 05s".
  const seconds = Math.floor(milliseconds / 1000);
  return `${Math.floor(seconds / 60)}m ${String(seconds % 60).padStart(2, "0")}s`;
}

/**
 * The mood is null until something was written; the dash covers that, and the style table is then
 * not asked.
 */
const MoodBadge = ({ mood }: { mood: WritingMood | null }) =>
  mood ? (
    <Badge color={MOOD_STYLES[mood].color}>{MOOD_STYLES[mood].label}</Badge>
  ) : (
    <span className="writing-figure">—</span>
  );

interface OverlayButtonProps {
  overlay: WritingOverlay;
  label: string;
  title: string;
  isActive: boolean;
}

/**
 * Acts as a toggle: the active button sets "none", and the other one puts its own overlay in place
 * of the current one, so at most one is on.
 */
const OverlayButton = ({ overlay, label, title, isActive }: OverlayButtonProps) => (
  <Tooltip content={title}>
    <Button
      size="small"
      variant={isActive ? "filled" : "framed"}
      aria-pressed={isActive}
      onClick={() => setActiveOverlay(isActive ? "none" : overlay)}
    >
      {label}
    </Button>
  </Tooltip>
);

/**
 * Built from the same table as the paragraph rows, so a changed colour or label shows up in both.
 * The `range` texts are written by hand and must be kept in line with `from`.
 */
const ConfidenceLegend = () => (
  <ul className="writing-legend">
    {CONFIDENCE_LEVELS.map(({ label, range, color }) => (
      <li key={label}>
        <i style={{ background: color }} />
        {label} ({range})
      </li>
    ))}
  </ul>
);
