/*
 * Holds the table of confidence levels, which the legend of the live tab shares, and draws a
 * paragraph's row from it, with a bar as wide as its score in percent.
 */
import type { ParagraphMetric } from "../../../services/records/writingSession";

/** The best first. `color` is for surfaces, `ink` for words. */
export const CONFIDENCE_LEVELS = [
  {
    from: 70,
    label: "Fluent",
    range: "70–100",
    color: "var(--doc-green)",
    ink: "var(--doc-success)",
  },
  {
    from: 40,
    label: "Hesitant",
    range: "40–69",
    color: "var(--doc-amber)",
    ink: "var(--doc-warning)",
  },
  {
    from: 0,
    label: "Struggling",
    range: "<40",
    color: "var(--doc-error)",
    ink: "var(--doc-error)",
  },
] as const;

export function ParagraphConfidenceRow({ metric }: { metric: ParagraphMetric }) {
  const { paraIndex, avgWpm, confidenceScore } = metric;
  // The first match wins, so the table must stay in falling order: 55 misses 70 and stops at 40,
  // "Hesitant". A score below 0 would match nothing, hence the optional reads.
  const level = CONFIDENCE_LEVELS.find(({ from }) => confidenceScore >= from);
  return (
    <li className="writing-paragraph">
      <span>Para {paraIndex + 1}</span>
      <span className="writing-figure">{avgWpm} wpm</span>
      <span style={{ color: level?.ink }}>{level?.label}</span>
      <span className="writing-paragraph__bar">
        <i style={{ width: `${confidenceScore}%`, background: level?.color }} />
      </span>
    </li>
  );
}
