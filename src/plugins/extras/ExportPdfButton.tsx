/*
 * Draws the export button and, while the author waits, an overlay; `usePdfExport` holds the state
 * and does the work.
 */
import { BusyOverlay } from "../../screens/BusyOverlay";
import { cn } from "../../ui/cn";
import { ToolbarButton } from "../../ui/toolbar/ToolbarButton";
import type { PdfExport } from "./exportPdf";
import { PdfIcon } from "./toolbarIcons";
import { usePdfExport } from "./usePdfExport";

/**
 * By phase of the export, so a new phase needs a title here.
 */
const TITLES = {
  idle: "Export manuscript as PDF",
  busy: "Exporting PDF…",
  ready: "Save the PDF",
};

/** Has the service make a PDF of the book as it stands. */
export function ExportPdfButton(book: PdfExport) {
  const { state, start, leave } = usePdfExport(book);
  // The dot is there when busy and when ready, but runs only when busy. An export that is busy but
  // not awaited shows just the dot, without the overlay.
  return (
    <>
      <ToolbarButton title={TITLES[state.phase]} ariaLabel="Export as PDF" onClick={start}>
        <PdfIcon />
        {state.phase !== "idle" && (
          <i className={cn("ui-tool__dot", state.phase === "busy" && "ui-tool__dot--running")} />
        )}
      </ToolbarButton>
      {state.phase === "busy" && state.isAwaited && (
        <BusyOverlay
          message="Exporting PDF…"
          subtext="Converting the manuscript — takes a few seconds."
          onLeave={leave}
        />
      )}
    </>
  );
}
