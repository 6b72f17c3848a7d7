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
  totalDurationSeconds?: number;
  onClose: () => void;
  onViewResults: () => void;
}

export function AnalysisComplete(props: AnalysisCompleteProps) {
  const { book, offered, totalDurationSeconds, onClose, onViewResults } = props;
  const progress = book && getAnalysisProgress(book, offered);
  return (
    <AnalysisOverlay onClose={onClose}>
      <CheckCircleIcon className="analysis-overlay__check" />
      <h2 className="analysis-overlay__complete">Analysis Complete</h2>
      {progress && (
        <label>
          Total analysis <b>{progress.percentage}%</b>
          <progress value={progress.percentage} max={100} />
          <small>
            {progress.completed} of the {progress.total} results that a book can have here
          </small>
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
