import type { BookRecord } from "../../../services/records/bookRecord";
import { AnalysisOverlay } from "./AnalysisOverlay";
import { CheckCircleIcon } from "./CheckCircleIcon";
import { formatDuration } from "./formatDuration";
import { getAnalysisProgress } from "./getAnalysisProgress";

interface AnalysisCompleteProps {
  book?: BookRecord;
  totalDurationSeconds?: number;
  onClose: () => void;
}

export function AnalysisComplete({ book, totalDurationSeconds, onClose }: AnalysisCompleteProps) {
  const progress = book && getAnalysisProgress(book);
  return (
    <AnalysisOverlay onClose={onClose}>
      <CheckCircleIcon className="analysis-overlay__check" />
      <h2 className="analysis-overlay__complete">Analysis Complete</h2>
      {progress && (
        <label>
          Total analysis <b>{progress.percentage}%</b>
          <progress value={progress.percentage} max={100} />
          <small>
            {progress.completed} of the {progress.total} results that a book can have
          </small>
        </label>
      )}
      {totalDurationSeconds !== undefined && (
        <p>Completed in {formatDuration(totalDurationSeconds)}</p>
      )}
      <small>Click anywhere to view results</small>
    </AnalysisOverlay>
  );
}
