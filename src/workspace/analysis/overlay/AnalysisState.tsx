import type { AnalysisOptions } from "../../../services/records/analysisOptions";
import type { BookRecord } from "../../../services/records/bookRecord";
import type { OfferedAnalyses } from "../../../services/records/featureFlags";
import { AnalysisComplete } from "./AnalysisComplete";
import { AnalysisRunning } from "./AnalysisRunning";

interface AnalysisStateProps {
  isAnalyzing: boolean;
  isComplete: boolean;
  /** What is being done; empty when that is not known. */
  progressText: string;
  book?: BookRecord;
  offered?: OfferedAnalyses;
  /** What the author wanted to know. */
  selections?: Partial<AnalysisOptions>;
  elapsedSeconds?: number;
  totalDurationSeconds?: number;
  /** Puts away the running view. */
  onKeepWriting: () => void;
  /** Puts away the message that all is done. */
  onClose: () => void;
  onViewResults: () => void;
}

/** Covers the window while a book is analysed, and until the author has seen that it is done. */
export function AnalysisState({ isAnalyzing, isComplete, ...props }: AnalysisStateProps) {
  if (isComplete) return <AnalysisComplete {...props} />;
  return isAnalyzing && <AnalysisRunning {...props} />;
}
