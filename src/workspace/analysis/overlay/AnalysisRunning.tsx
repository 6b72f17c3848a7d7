/*
 * Covers the screen while an analysis runs, showing its progress and a quotation. The overlay gets
 * no onClose, so neither a press beside the button nor Escape puts it away: "Keep writing" is the
 * way out.
 */
import { useState } from "react";
import { Button } from "../../../ui/Button";
import { BookPageLoader } from "../../BookPageLoader";
import { AnalysisOverlay } from "./AnalysisOverlay";
import { formatDuration } from "./formatDuration";
import { drawQuote } from "./writingQuotes";

interface AnalysisRunningProps {
  progressText: string;
  elapsedSeconds?: number;
  onKeepWriting: () => void;
}

export function AnalysisRunning(props: AnalysisRunningProps) {
  const { progressText, elapsedSeconds, onKeepWriting } = props;
  // Passed uncalled, so the quotation is drawn on mounting and stays the same while the progress
  // changes.
  const [quote] = useState(drawQuote);
  return (
    <AnalysisOverlay>
      <BookPageLoader size="xl" color="var(--doc-primary)" />
      <h2 className="analysis-overlay__running">Analyzing</h2>
      <p role="status">{progressText || "Processing manuscript..."}</p>
      {elapsedSeconds !== undefined && <small>Elapsed: {formatDuration(elapsedSeconds)}</small>}
      <blockquote>
        <em>“{quote.text}”</em>
        <small>— {quote.author}</small>
      </blockquote>
      <Button autoFocus onClick={onKeepWriting}>
        Keep writing
      </Button>
    </AnalysisOverlay>
  );
}
