import { useMemo } from "react";
import type { ScreenPartProps } from "../editing/screenParts";
import { AnalysisRun } from "./AnalysisRun";

/** Each book has its own: what a run learns after another one was opened reaches nobody. */
export function useAnalysisRun({ openBook, session }: ScreenPartProps): AnalysisRun {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the session follows below.
  const run = useMemo(() => new AnalysisRun(openBook, session), [openBook]);
  run.session = session;
  return run;
}
