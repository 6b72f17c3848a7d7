/*
 * Announces the end of a run over the whole screen, with the share of results the book now has and
 * the time it took. Each of these two parts is left out when its data is missing, so the heading
 * and the button can stand alone.
 */
import type { AnalysisOptions } from "../../../services/records/analysisOptions";
import type { BookRecord } from "../../../services/records/bookRecord";
import type { OfferedAnalyses } from "../../../services/records/featureFlags";
import { Button } from "../../../ui/Button";
import { AnalysisOverlay } from "./AnalysisOverlay";
import { CheckCircleIcon } from "./CheckCircleIcon";
import { formatDuration } from "./formatDuration";
import { getAnalysisProgress } from "./getAnalysisProgress";

interface AnalysisCompleteProps {
  book?: BookRecord;
  offered?: OfferedAnalyses;
  selections?: Partial<AnalysisOptions>;
  /**
   * Checked against undefined, so that a run of 0 seconds still gets its line.
   */
  totalDurationSeconds?: number;
  onClose: () => void;
  /**
   * The button lies inside the overlay's click area, so a press that bubbles up calls onClose as
   * well, after this. The two must work in that order.
   */
  onViewResults: () => void;
}

export function AnalysisComplete(props: AnalysisCompleteProps) {
  const { book, offered, selections, totalDurationSeconds, onClose, onViewResults } = props;
  const progress = book && getAnalysisProgress(book, offered, selections);
  return (
    <AnalysisOverlay onClose={onClose}>
      <CheckCircleIcon className="analysis-overlay__check" />
      <h2 className="analysis-overlay__complete">Analysis Complete</h2>
      {progress && (
        <label>
          Total analysis <b>{progress.percentage}%</b>
          <progress value={progress.percentage} max={100} />
          <small>
            {progress.completed} of the {progress.total} results that this book can have here
          </small>
          {progress.missing.length > 0 && (
            <small>It has no {progress.missing.join(" and no ")}.</small>
          )}
        </label>
      )}
      {totalDurationSeconds !== undefined && (
        <p>Completed in {formatDuration(totalDurationSeconds)}</p>
      )}
      <Button variant="filled" autoFocus onClick={onViewResults}>
        View results
      </Button>
    </AnalysisOverlay>
  );
}
