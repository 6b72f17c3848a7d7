/*
 * Prices the author's choice against the balance and starts the run on confirmation. The ticks
 * live in the AnalysisRun: a toggle or a preset button goes through run.select and comes back as a
 * new snapshot, which renders the dialog again. The list shows the raw ticks, while the price, the
 * count and the run itself use what effectiveOptions leaves of them, so exactly what was priced is
 * started. Single toggles are remembered for other books, the three presets are not.
 */
import "./AnalysisCostDialog.css";
import { useMemo, useSyncExternalStore } from "react";
import { wordCountOf } from "../../../screens/bookshelf/bookFacts";
import type { OfferedAnalyses } from "../../../services/records/featureFlags";
import { Button } from "../../../ui/Button";
import { cn } from "../../../ui/cn";
import { Dialog } from "../../../ui/Dialog";
import { getVantorelBookshelfUrl } from "../../app/getVantorelBookshelfUrl";
import type { OpenBook } from "../../editing/OpenBook";
import { countManuscript } from "../../statistics/countManuscript";
import type { AnalysisRun } from "../AnalysisRun";
import { AnalysisChoiceList } from "./AnalysisChoiceList";
import { defaultSelections, selectAnalyses } from "./analysisChoices";
import { effectiveOptions } from "./effectiveOptions";
import { estimateAnalysisCost, formatTokenLabel } from "./estimateAnalysisCost";

interface AnalysisCostDialogProps {
  run: AnalysisRun;
  /**
   * Must be the book that `run` was made for: this one is priced, but the run analyses its own.
   */
  openBook: OpenBook;
  /** Tokens. */
  balance: number;
  /**
   * When undefined, every analysis counts as available, and the total in "x of y enabled" comes
   * from the options instead.
   */
  offered: OfferedAnalyses | undefined;
}

/** The author chooses what is analysed, and sees what that costs. */
export function AnalysisCostDialog(props: AnalysisCostDialogProps) {
  const { run, openBook, balance, offered } = props;
  // Both functions are passed detached from `run`, so they must work without a `this` from the
  // call, and getSnapshot must return the same object until something changes, or React would keep
  // rendering.
  const { analysisSelections } = useSyncExternalStore(run.subscribe, run.getSnapshot);
  const { book } = openBook.getSnapshot();
  // Counting reads the whole text, so it isn't repeated for each toggle. The figure stays as it
  // was when the dialog opened, until another `openBook` comes in.
  const wordCount = useMemo(() => countShownWords(openBook), [openBook]);
  const options = effectiveOptions(analysisSelections, book, offered);
  const cost = estimateAnalysisCost(options, wordCount, book.deepAnalysisEnabled);
  const { wordCountTier, totalCost, selectedOptions } = cost;
  const isAffordable = totalCost <= balance;
  // The price alone wouldn't stop an empty run: with nothing selected it is 0 tokens, or 3 for a
  // deep analysis.
  const canRun = isAffordable && selectedOptions.length > 0;
  // The promise can be dropped here, since the handler turns a failed start into an error message
  // itself. It also ignores a second call once the phase is no longer "choosing".
  const confirm = () => run.handleConfirmAnalysis(options);
  return (
    <Dialog
      title="Confirm Analysis"
      className="analysis-cost"
      onSubmit={canRun ? confirm : undefined}
      // The keys behind it are not meant.
      onKeyDown={(event) => event.key === "Escape" && event.preventDefault()}
      actions={
        <>
          <Button variant="ghost" onClick={run.close}>
            Cancel
          </Button>
          <Button variant="filled" disabled={!canRun} onClick={confirm}>
            Confirm & Run
          </Button>
        </>
      }
    >
      <p>
        {formatWordCount(wordCount)} manuscript — {wordCountTier.label} (×{wordCountTier.multiplier}
        )
      </p>
      <div className="analysis-cost__selection">
        <span>
          {selectedOptions.length} of {Object.keys(offered ?? options).length} analyses enabled
        </span>
        <Button variant="ghost" size="small" onClick={() => run.select(defaultSelections())}>
          Defaults
        </Button>
        <Button variant="ghost" size="small" onClick={() => run.select(selectAnalyses(() => true))}>
          All
        </Button>
        <Button
          variant="ghost"
          size="small"
          onClick={() => run.select(selectAnalyses(() => false))}
        >
          None
        </Button>
      </div>
      <AnalysisChoiceList
        selections={analysisSelections}
        offered={offered}
        onToggle={(key) =>
          run.select({ ...analysisSelections, [key]: !analysisSelections[key] }, true)
        }
      />
      <dl className="analysis-cost__sum">
        <dt>Base cost</dt>
        <dd>{cost.baseCost} tokens</dd>
        <dt>Word count multiplier</dt>
        <dd>×{wordCountTier.multiplier}</dd>
        {cost.deepAnalysisExtra > 0 && (
          <>
            <dt>Deep analysis extra</dt>
            <dd>+{cost.deepAnalysisExtra} tokens</dd>
          </>
        )}
        <dt>
          <b>Estimated total</b>
        </dt>
        <dd>
          <b>{formatTokenLabel(totalCost)}</b>
        </dd>
        <dt>Your balance</dt>
        <dd className={cn("analysis-cost__balance", !isAffordable && "analysis-cost__too-much")}>
          {formatTokenLabel(balance)} → {formatTokenLabel(Math.max(0, balance - totalCost))}
        </dd>
      </dl>
      {!isAffordable && (
        <p className="analysis-cost__too-much">
          Insufficient tokens. Add more in the{" "}
          <a href={getVantorelBookshelfUrl()} target="_blank" rel="noreferrer">
            main Vantorel app
          </a>
          .
        </p>
      )}
    </Dialog>
  );
}

/** Those of the text on the screen: that is what is analysed. */
function countShownWords(openBook: OpenBook): number {
  // With no text to read, the count from the book record stands in, then 0, which falls into the
  // lowest tier.
  const text = openBook.readText();
  return text ? countManuscript(text).words : (wordCountOf(openBook.getSnapshot().book) ?? 0);
}

/**
 * Rounded for display only, while the tier goes by the exact count: 20,001 words read "20k words"
 * but are priced ×1, not ×0.5.
 */
function formatWordCount(count: number): string {
  if (count === 0) return "—";
  return count < 1000 ? `${count} words` : `${Math.round(count / 1000)}k words`;
}
