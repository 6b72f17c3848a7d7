/*
 * Chooses from the phase of the run what covers the editing screen: the cost dialog while the
 * author is choosing, and the analysis state with its progress and its end. It keeps no state of
 * its own here but reads the stores of `run` and `openBook`, and sends the author's decisions back
 * to `run`.
 */
import { useSyncExternalStore } from "react";
import { showAnalysisResults } from "../../plugins/analysis/resultsRequest";
import { useFeatureFlags } from "../../services/session/useFeatureFlags";
import { type ScreenPartProps, useOpenBookState } from "../editing/screenParts";
import type { AnalysisRun } from "./AnalysisRun";
import { AnalysisCostDialog } from "./cost/AnalysisCostDialog";
import { AnalysisState } from "./overlay/AnalysisState";
import { useElapsedSeconds } from "./overlay/useElapsedSeconds";

interface AnalysisLayersProps extends ScreenPartProps {
  run: AnalysisRun;
}

/** What lies over the editing screen before, while and after its book is analysed. */
export function AnalysisLayers({ run, openBook, session }: AnalysisLayersProps) {
  const state = useSyncExternalStore(run.subscribe, run.getSnapshot);
  const { phase, isInBackground, startedAt, totalDurationSeconds, options } = state;
  const { book, status } = useOpenBookState(openBook);
  // While these are missing, the dialog stays away even in the choosing phase.
  const flags = useFeatureFlags();
  // A run sent to the background keeps its phase, but no longer counts as analysing for the
  // overlay.
  const isAnalyzing = phase === "running" && !isInBackground;
  const isComplete = phase === "complete";
  // Without a start time there is nothing to count from while the overlay is not analysing.
  const elapsedSeconds = useElapsedSeconds(isAnalyzing ? startedAt : undefined);
  return (
    <>
      {phase === "choosing" && flags && (
        <AnalysisCostDialog
          run={run}
          openBook={openBook}
          balance={session.user.tokens ?? 0}
          offered={flags.analyses}
        />
      )}
      <AnalysisState
        isAnalyzing={isAnalyzing}
        isComplete={isComplete}
        progressText={status}
        book={book}
        offered={flags?.analyses}
        selections={state.analysisSelections}
        elapsedSeconds={elapsedSeconds}
        totalDurationSeconds={totalDurationSeconds}
        onKeepWriting={run.keepWriting}
        onClose={run.close}
        onViewResults={() => {
          // `options` was read from the snapshot of this render, so closing the run first can't
          // take it away.
          run.close();
          if (options) showAnalysisResults(options);
        }}
      />
    </>
  );
}
