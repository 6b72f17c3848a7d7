import { use, useState } from "react";
import { ErrorContext } from "../../editor/widget/errors/ErrorProvider";
import { BusyOverlay } from "../../screens/BusyOverlay";
import { logger } from "../../services/logger";
import { ToolbarButton } from "../../ui/toolbar/ToolbarButton";
import { exportPdf, type PdfExport } from "./exportPdf";
import { PdfIcon } from "./toolbarIcons";

/** Has the service make a PDF of the book as it stands. */
export function ExportPdfButton(book: PdfExport) {
  const [busy, setBusy] = useState(false);
  const notices = use(ErrorContext);
  const startExport = async () => {
    setBusy(true);
    try {
      await exportPdf(book);
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      logger.error("[ExportPdf] Export failed:", { message });
      notices?.showError("The PDF could not be exported.", message);
    } finally {
      setBusy(false);
    }
  };
  return (
    <>
      <ToolbarButton
        title={busy ? "Exporting PDF…" : "Export manuscript as PDF"}
        ariaLabel="Export as PDF"
        onClick={() => !busy && startExport()}
      >
        <PdfIcon />
      </ToolbarButton>
      {busy && (
        <BusyOverlay
          message="Exporting PDF…"
          subtext="Converting the manuscript — takes a few seconds."
        />
      )}
    </>
  );
}
