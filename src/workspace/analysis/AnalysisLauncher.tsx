/*
 * Draws the state of the run and the token balance into the top bar, and starts an analysis from
 * its button. The phase comes from the store of `run`, the book from `openBook` and the balance
 * from the session, so the button follows whichever of the first two changes.
 */
import "./AnalysisLauncher.css";
import { useSyncExternalStore } from "react";
import { Badge } from "../../ui/Badge";
import { Button } from "../../ui/Button";
import { cn } from "../../ui/cn";
import { type ScreenPartProps, useOpenBookState } from "../editing/screenParts";
import { BookMessages } from "../editing/topBar/BookMessages";
import type { AnalysisRun } from "./AnalysisRun";
import { formatTokenLabel } from "./cost/estimateAnalysisCost";
import { TokenIcon } from "./TokenIcon";

interface AnalysisLauncherProps extends ScreenPartProps {
  run: AnalysisRun;
}

/**
 * From 1 up to and including this the balance is marked as low; 0 has a mark of its own.
 */
const LOW_BALANCE = 5;

/** The part of the top bar from which the book is analysed. */
export function AnalysisLauncher({ run, openBook, session }: AnalysisLauncherProps) {
  // Both functions are handed over detached from `run`, so they must work without being called as
  // its methods.
  const isRunning = useSyncExternalStore(run.subscribe, run.getSnapshot).phase === "running";
  const { criticId } = useOpenBookState(openBook).book;
  // May be missing: then no balance is shown, and the button stays usable, as only an exact 0
  // blocks it.
  const { tokens } = session.user;
  return (
    <>
      {criticId && <Badge>{criticId}</Badge>}
      <BookMessages openBook={openBook} isBusy={isRunning} />
      {typeof tokens === "number" && (
        <small
          className={cn(
            "token-balance",
            tokens === 0 && "token-balance--none",
            tokens > 0 && tokens <= LOW_BALANCE && "token-balance--low",
          )}
          title={`${tokens} Vantorel tokens remaining`}
        >
          <TokenIcon /> {formatTokenLabel(tokens)}
        </small>
      )}
      <Button
        variant="ghost"
        size="small"
        title={
          tokens === 0 ? "No tokens remaining — add tokens in the main Vantorel app" : undefined
        }
        disabled={isRunning || tokens === 0}
        onClick={run.handleRunAnalysis}
      >
        {isRunning ? "Analysing…" : "Run Analysis"}
      </Button>
    </>
  );
}
